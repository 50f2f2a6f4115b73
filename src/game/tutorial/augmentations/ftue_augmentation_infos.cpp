#include "game/tutorial/augmentations/ftue_augmentation_infos.h"

#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "kit/foundation/json_converters.h"

namespace tutorial {

static const engine::Registered<ScreenMaskInfo> s_screenMaskInfo;
static const engine::Registered<ArrowInfo> s_arrowInfo;
static const engine::Registered<PointerInfo> s_pointerInfo;
static const engine::Registered<TextBoxInfo> s_textBoxInfo;
static const engine::Registered<TapToContinueInfo> s_tapToContinueInfo;
static const engine::Registered<FlowMessageFilterInfo> s_flowMessageFilterInfo;
static const engine::Registered<MatchGameGridFilterInfo> s_gridFilterInfo;
static const engine::Registered<MatchGameUnlimitedBoostInfo> s_unlimitedBoostInfo;
static const engine::Registered<MatchGameHintDisableInfo> s_hintDisableInfo;
static const engine::Registered<MatchGameQuitButtonDisableInfo> s_quitButtonDisableInfo;
static const engine::Registered<MatchGameHoldFTUEModeInfo> s_holdFTUEModeInfo;

void IFTUEAugmentationInfo::Describe(engine::Fields& f) { f("Delay", ApplyDelay); }

void ScreenMaskInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("Query", Query);
}

void ArrowInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("Query", Query)("Direction", Direction, engine::FieldStyle::ByName)("Offset", Offset, foundation::Vector2Converter());
}

void PointerInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("Query", Query)("Query2", Query2);
    f("Action", Action, engine::FieldStyle::ByName)("PinchDirection", PinchDirection, engine::FieldStyle::ByName);
}

void TextBoxInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("LocalizationKey", Request.TextOrLocalisationKey)("ControllerLocalizationKey", Request.ControllerTextOrLocalisationKey);
    f("TextIsDynamic", Request.TextIsDynamic)("CharacterKey", Request.CharacterKey)("StyleKey", Request.StyleKey);
    f("ShowPrompt", Request.ShowPrompt)("CanvasRenderMode", Request.CanvasRenderMode);
    f("NormalizedPosition", Request.Position, foundation::Vector2Converter());
}

void TapToContinueInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("NormalizedPosition", NormalizedPosition, foundation::Vector2Converter());
}

void FlowMessageFilterInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("Filter", Filter);
}

void MatchGameHintDisableInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("AllowHints", AllowHints);
}

void MatchGameGridFilterInfo::Describe(engine::Fields& f) {
    MatchGameHintDisableInfo::Describe(f);
    f("AllowCommands", AllowCommands);
}

void MatchGameUnlimitedBoostInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("BoostType", BoostType, engine::FieldStyle::ByName)("UnlimitedUseActive", UnlimitedUseActive);
}

void MatchGameQuitButtonDisableInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("AllowOptionsButton", AllowOptionsButton);
}

void MatchGameHoldFTUEModeInfo::Describe(engine::Fields& f) {
    IFTUEAugmentationInfo::Describe(f);
    f("HoldFTUEMode", HoldFTUEMode);
}

}  // namespace tutorial
