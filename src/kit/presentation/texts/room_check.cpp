/*
 * Copies each template that has keyed labels onto an inactive screen, writes its texts in every
 * language and lists those that don't fit. KeyedLabels picks the labels, HasRoom measures one of
 * them, and CheckRoom runs the loops and words the problems. It makes a GameLocalisationService of
 * its own, whose managers are in the ServiceManager until the check returns.
 */
#include "kit/presentation/texts/room_check.h"

#include <fmt/core.h>
#include <set>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "kit/foundation/files/brisa_file_systems.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/texts/game_localisation_service.h"

namespace presentation {

namespace {

constexpr glm::vec2 k_screen(1080, 1920);
constexpr float k_leastShare = 0.6f;  // how far letters may shrink to fit, as a share of their intended size

using Labels = engine::List<foundation::LocalisedTextLabel*>;

Labels KeyedLabels(const engine::SceneObject& root) {
    Labels labels = root.FindAllInChildren<foundation::LocalisedTextLabel>();
    // Without a key there is no text to look up, and without a rect no room to compare it with.
    std::erase_if(labels, [](const auto* label) { return label->LocalisedKey().empty() || !label->Object().HasRect(); });
    return labels;
}

bool HasRoom(foundation::LocalisedTextLabel& label) {
    const float size = label.FontSize();
    const glm::vec2 room = label.Object().LocalRect().Size();
    // A label with a minimum size is measured as small as it may get: size 40 with minimum 10 is
    // tried at 24, with minimum 30 at 30. One without a minimum is measured at its full size.
    if (label.MinFontSize() > 0) label.SetFontSize(std::max(label.MinFontSize(), size * k_leastShare));
    const glm::vec2 needed = label.PreferredSize(label.IsWrapping() ? room.x : 0);
    // Put back because the same label is measured again in the next language; otherwise 40 would
    // shrink to 24, then to 14.4.
    label.SetFontSize(size);
    // Allows a little excess: a room of 200 by 50 takes a text up to about 210 wide and 60 high.
    return needed.x <= room.x * 1.05f && needed.y <= room.y * 1.2f;
}

}  // namespace

std::vector<std::string> CheckRoom(engine::Engine& engine) {
    std::vector<std::string> problems;
    std::set<std::string> told;
    foundation::BrisaFSCache files(engine.GetFolders(), "", engine.Clock());
    GameLocalisationService texts(engine, files, foundation::DummyDeviceLocaleProvider());
    engine::SceneObject& screen = engine.GetStage().Create("Screen");
    screen.SetActive(false);  // so that the templates that are copied onto it don't begin to run
    screen.SetPlacement({.sizeDelta = k_screen});

    for (const std::string& path : engine.GetAssets().List("")) {
        const auto original = engine.GetAssets().Load<engine::Template>(path);
        if (!original || !original->Original() || KeyedLabels(*original->Original()).empty()) continue;
        engine::SceneObject& copy = engine.GetStage().Create(*original, &screen);
        const Labels labels = KeyedLabels(copy);
        for (auto* label : labels) label->Localise({"88", "88", "88"});
        for (const auto& language : texts.LocalisationManager().LanguagesProvider().AllLanguages()) {
            texts.LocalisationManager().SetCurrentLanguage(language);
            for (auto* label : labels) label->UpdateLocale();
            // Has to come after the new texts and before the measuring, since HasRoom reads the
            // rects that the layout sets.
            engine::RebuildLayout(copy);
            // HasRoom is asked first, so a text that fits here isn't entered in told, and a
            // tighter place in a later template is still reported.
            for (auto* label : labels) {
                // A text that several templates contain, because they are built into each other, is told once.
                if (HasRoom(*label) || !told.insert(language->LanguageCode() + label->LocalisedKey()).second) continue;
                problems.push_back(fmt::format("{}: \"{}\" in {} is much longer than {}: {}", path, label->LocalisedKey(),
                                               language->LanguageCode(), label->Object().PathText(), label->PlainText()));
            }
        }
        // The pointers in labels end with the copy; nothing may use them after this.
        copy.DestroyNow();
        engine.GetStage().EndFrame();
    }
    screen.DestroyNow();
    return problems;
}

}  // namespace presentation
