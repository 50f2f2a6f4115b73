#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace engine {
class Image;
}

namespace presentation {

// Darkens what lies behind a popup. The clips of the popup bring the darkness and say when it leaves; it stays a moment longer than the
// popup, so that the next one can take it over. Otherwise the screen would light up between the two.
class PopupShade : public engine::Component {
public:
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnDisabled() override;

private:
    // Returns the darkness that popups on their way out have left on the screen, and removes it there: from now on this shade shows
    // it.
    float TakeOverDarkness() const;
    void LeaveDarkness() const;

    engine::Ref<engine::Image> m_image;
    bool m_isLeaving = false;
};

}  // namespace presentation
