#include "game/world_ui/menus/profile/edit_token_popup.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/image.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/scene/template.h"
#include "engine/ui/layout.h"
#include "game/world_ui/menus/profile/image_button.h"
#include "kit/content/tree/cask.h"
#include "rules/account/game_account_service.h"
#include "rules/board/runtime/board_service.h"
#include "rules/config/game_configuration_service.h"
#include "services/content/game_content_service.h"

namespace world_ui {

static const engine::Registered<FMEditTokenPopup> s_editTokenPopup;

class FVEditTokenPopup : public FVMenuPopup {
public:
    explicit FVEditTokenPopup(FMEditTokenPopup& mono)
        : FVMenuPopup(mono), m_grid(*mono.GridLayout), m_tokenButtons(mono.TokenButtonTemplate, m_grid) {}

    const std::string& CurrentTokenName() const { return m_tokenButtons.CurrentName(); }
    void SelectButton(int index, const std::string& name) { m_tokenButtons.SelectButton(index, name); }

protected:
    void StateEntry_Presenting() override {
        FVMenuPopup::StateEntry_Presenting();
        m_CASK.emplace(m_services->gameContentService->CAS());
        BuildButtons(m_services->accountService->Account().PlayerToken());
        engine::RebuildLayout(m_grid);
        InitializeInputs();
    }

    void StateExit_Dismissing() override {
        FVMenuPopup::StateExit_Dismissing();
        m_tokenButtons.Reset({});
        m_CASK.reset();
    }

private:
    // Makes a button for each token: first those that everybody has, then those that were won, then the rest.
    void BuildButtons(const account::GameAccountPlayerToken& tokens) {
        const bool canBeWon =
            m_services->gameConfigurationService->TryGetValue(config::GameConfigurationBoolEnum::ShardSystemEnabled).value_or(false);
        m_tokenButtons.Reset(tokens.GetTokenName());
        int defaultTokens = 0;
        for (const account::BoardTokenEnum token : engine::EnumValues<account::BoardTokenEnum>()) {
            const std::string name = engine::EnumName(token);
            const bool isUnlockable = account::GameAccountPlayerToken::IsUnlockableToken(name);
            if (isUnlockable && !canBeWon) continue;
            const bool isLocked = isUnlockable && !tokens.HasPlayerToken(name);
            const auto picture = m_CASK->LoadAsset<engine::Sprite>(fmt::format("TOKENS/Token_{}.png", name));
            ImageButtonMono& button = m_tokenButtons.Add(name, picture, 1, isLocked);
            if (!isUnlockable) {
                ++defaultTokens;
            } else if (!isLocked) {
                button.Object().SetSiblingIndex(defaultTokens);
            }
        }
    }

    engine::SceneObject& m_grid;
    ImageButtonGrid m_tokenButtons;
    std::optional<content::CASK> m_CASK;
};

void FMEditTokenPopup::Describe(engine::Fields& f) {
    FMWorldBase::Describe(f);
    f("TokenButtonTemplate", TokenButtonTemplate)("GridLayout", GridLayout);
}

std::unique_ptr<framework::FlowView> FMEditTokenPopup::CreateFlowView() { return std::make_unique<FVEditTokenPopup>(*this); }

bool FSEditTokenPopup::Handle(const std::string& text, const IFlowMessage& message) {
    if (const auto* const picture = dynamic_cast<const FIImageButtonMessage*>(&message)) {
        View()->SelectButton(picture->Index, picture->ImageName);
    } else if (text == "CloseButtonPressed") {
        Stack()->Pop();
    } else if (text == "SaveButtonPressed") {
        account::GameAccount& account = m_services.accountService->Account();
        account.PlayerToken().SetTokenName(View()->CurrentTokenName());
        account.SaveEverywhere();
        m_services.boardService->UpdateAvatarBoardToken();
        Stack()->Pop();
    } else {
        return false;
    }
    return true;
}

}  // namespace world_ui
