#include "game/world_ui/menus/cities/city_view.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "game/world_ui/menus/cities/deed_card_collection_progress_bar.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "rules/board/data/board_records.h"

namespace world_ui {

static const engine::Registered<CityViewMono> s_cityView;

void CityViewMono::Face::Describe(engine::Fields& f) {
    f("RootPanel", RootPanel)("CityNumberText", CityNumberText)("CityNameText", CityNameText);
    f("CityImage", CityImage)("DefaultCitySprite", DefaultCitySprite);
}

void CityViewMono::Describe(engine::Fields& f) {
    f("CityNumberLocKey", m_cityNumberLocKey)("Normal", m_normal)("Gray", m_gray)("DeedProgressBar", m_deedProgressBar);
    f("CompletedPanel", m_completedPanel)("ComingSoonPanel", m_comingSoonPanel)("LockedPanel", m_lockedPanel);
}

void CityViewMono::Init(int cityNumber, const board::CityCollectionInfo& city, State state, bool disableProgressBar) {
    const bool isGray = state == State::ComingSoon || state == State::Locked;
    m_normal.RootPanel->SetActive(!isGray);
    m_gray.RootPanel->SetActive(isGray);

    const Face& face = isGray ? m_gray : m_normal;
    const auto& sprite = isGray ? city.GraySprite : city.Sprite;
    face.CityNumberText->LocaliseWithKey(m_cityNumberLocKey, {std::to_string(cityNumber)});
    face.CityNameText->LocaliseWithKey(city.NameLocKey);
    face.CityImage->SetSprite(sprite ? sprite : face.DefaultCitySprite);

    m_comingSoonPanel->SetActive(state == State::ComingSoon);
    m_lockedPanel->SetActive(state == State::Locked);
    m_completedPanel->SetActive(state == State::Completed);
    m_deedProgressBar->Object().SetActive(state == State::Active && !disableProgressBar);
}

}  // namespace world_ui
