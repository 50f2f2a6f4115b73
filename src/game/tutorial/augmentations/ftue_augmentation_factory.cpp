#include "game/tutorial/augmentations/ftue_augmentation_factory.h"

#include "engine/base/text.h"
#include "engine/data/type_registry.h"
#include "game/match_scene/match_game_scene_mono.h"
#include "game/match_scene/match_game_session_service.h"
#include "game/tutorial/augmentations/ftue_augmentation_flow_spy.h"
#include "game/tutorial/augmentations/ftue_augmentation_infos.h"
#include "game/tutorial/highlighting/game_highlighting_system.h"
#include "game/tutorial/highlighting/highlighting_canvas_mono.h"
#include "kit/foundation/log_utils.h"
#include "match3/core/session/command_filter.h"
#include "rules/account/progress/match_game_manager_service.h"

namespace tutorial {

namespace {

template <class InfoType>
class FTUEAugmentationBase : public IFTUEAugmentation {
public:
    using Info = InfoType;

    explicit FTUEAugmentationBase(const Info& info) : m_info(info) {}

    void Apply() override {}
    void Remove() override {}
    const IFTUEAugmentationInfo& AugmentationInfo() const override { return m_info; }

protected:
    const Info m_info;
};

// Base of augmentations that work through a service.
template <class Info, class Service>
class FTUEServicedAugmentation : public FTUEAugmentationBase<Info> {
public:
    FTUEServicedAugmentation(const Info& info, Service& service) : FTUEAugmentationBase<Info>(info), m_service(service) {}

protected:
    Service& m_service;
};

class FTUEScreenMaskAugmentation : public FTUEServicedAugmentation<ScreenMaskInfo, GameHighlightingSystem> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override {
        if (const auto canvas = m_service.CanvasMono()) m_service.ScreenMaskingService().SetAlpha(canvas->DefaultScreenMaskAlpha);
        m_service.ScreenMaskingService().AddUnmaskedObjectRequest(m_info.Query);
    }
    void Remove() override { m_service.ScreenMaskingService().RemoveUnmaskedObjectRequest(m_info.Query); }
};

class FTUEArrowAugmentation : public FTUEServicedAugmentation<ArrowInfo, FTUEArrowService> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override { m_arrowRequest = m_service.AddArrowRequest(m_info.Query, m_info.Offset, m_info.Direction, m_info.ApplyDelay); }
    void Remove() override {
        if (m_arrowRequest) m_service.RemoveArrowRequest(std::exchange(m_arrowRequest, nullptr));
    }

    FTUEArrowService::ArrowRequestPtr m_arrowRequest;
};

class FTUEPointerAugmentation : public FTUEServicedAugmentation<PointerInfo, FTUEPointerService> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override {
        const float delay = m_info.ApplyDelay;
        switch (m_info.Action) {
            case FTUEPointerActionEnum::Tap: return m_service.AddPointerTapObjectRequest(m_info.Query, delay);
            case FTUEPointerActionEnum::DoubleTap: return m_service.AddPointerDoubleTapRequest(m_info.Query, delay);
            case FTUEPointerActionEnum::Pinch: return m_service.AddPointerPinchRequest(m_info.Query, m_info.PinchDirection, delay);
            case FTUEPointerActionEnum::Swipe: return m_service.AddPointerSwipeBetweenObjectsRequest(m_info.Query, m_info.Query2, delay);
        }
    }
    void Remove() override { m_service.DismissPointer(); }
};

class FTUETextBoxAugmentation : public FTUEServicedAugmentation<TextBoxInfo, FTUETextBoxService> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override {
        m_request = std::make_shared<FTUETextBoxService::Request>(m_info.Request);
        m_service.RequestTextBox(m_request);
    }
    void Remove() override {
        if (m_request) m_service.RemoveTextBox(m_request);
    }

    FTUETextBoxService::RequestPtr m_request;
};

class FTUETapToContinueAugmentation : public FTUEServicedAugmentation<TapToContinueInfo, FTUETapToContinueService> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override {
        m_service.SetPosition(m_info.NormalizedPosition);
        m_service.AddRequest(this);
    }
    void Remove() override { m_service.RemoveRequest(this); }
};

class FTUEFlowMessageFilterAugmentation : public FTUEServicedAugmentation<FlowMessageFilterInfo, FTUEAugmentationFlowSpy> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override {
        const auto isNoInput = std::make_shared<framework::InputFlowMessageFilter>(nullptr, /*invert*/ true);
        const auto isAllowed = std::make_shared<framework::RegexFlowMessageFilter>(m_info.Filter);
        m_service.AugmentationFilter().AddFilter(m_info.Filter, std::make_shared<framework::ORLogicFlowMessageFilter>(isNoInput, isAllowed),
                                                 1);
        m_applied = true;  // stays false when the list refuses the filter with an exception
    }
    void Remove() override {
        if (std::exchange(m_applied, false)) m_service.AugmentationFilter().RemoveFilter(m_info.Filter);
    }

    bool m_applied = false;
};

class FTUEMatchGameGridFilterAugmentation : public FTUEServicedAugmentation<MatchGameGridFilterInfo, account::MatchGameManagerService> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override {
        if (m_info.AllowCommands) m_filter.SetAllowedStrings(engine::Split(*m_info.AllowCommands, ';'));
        // The list doesn't own the filter, so the filter must not be added more often than it is removed.
        if (!std::exchange(m_applied, true)) m_service.CommandFilterList.AddFilter(m_filter);
    }
    void Remove() override {
        if (std::exchange(m_applied, false)) m_service.CommandFilterList.RemoveFilter(m_filter);
    }

    match3::MatchGameSessionCommandStringFilter m_filter;
    bool m_applied = false;
};

class FTUEMatchGameUnlimitedBoostAugmentation : public FTUEAugmentationBase<MatchGameUnlimitedBoostInfo> {
    using FTUEAugmentationBase::FTUEAugmentationBase;

    void Apply() override {
        const auto scene = match_scene::MatchGameSceneMono::Instance();
        if (!scene || !scene->Services().sessionService) return;
        scene->Services().sessionService->AddRequestForUnlimitedInGameBoostType(m_info.BoostType, m_info.UnlimitedUseActive);
    }
};

using FTUEMatchGameHintDisableAugmentation = FTUEAugmentationBase<MatchGameHintDisableInfo>;
using FTUEMatchGameQuitButtonDisableAugmentation = FTUEAugmentationBase<MatchGameQuitButtonDisableInfo>;

class FTUEMatchGameHoldFTUEModeAugmentation : public FTUEServicedAugmentation<MatchGameHoldFTUEModeInfo, account::MatchGameManagerService> {
    using FTUEServicedAugmentation::FTUEServicedAugmentation;

    void Apply() override { m_service.HoldForFTUE.SetValue(m_info.HoldFTUEMode); }
    void Remove() override { m_service.HoldForFTUE.SetValue(false); }
    bool Persistent() const override { return true; }
    std::optional<std::string> Identifier() const override { return "p"; }
};

}  // namespace

template <class Augmentation, class... Services>
void FTUEAugmentationFactory::Know(Services&... services) {
    using Info = typename Augmentation::Info;
    m_factoryDelegates[typeid(Info)] = [&services...](const IFTUEAugmentationInfo& info) {
        return std::make_shared<Augmentation>(static_cast<const Info&>(info), services...);
    };
}

FTUEAugmentationFactory::FTUEAugmentationFactory(GameHighlightingSystem& highlighting, FTUEAugmentationFlowSpy& flowSpy,
                                                 account::MatchGameManagerService& matchGameManager) {
    Know<FTUEScreenMaskAugmentation>(highlighting);
    Know<FTUEArrowAugmentation>(highlighting.ArrowService());
    Know<FTUEPointerAugmentation>(highlighting.PointerService());
    Know<FTUETextBoxAugmentation>(highlighting.TextBoxService());
    Know<FTUETapToContinueAugmentation>(highlighting.TapToContinueService());
    Know<FTUEFlowMessageFilterAugmentation>(flowSpy);
    Know<FTUEMatchGameGridFilterAugmentation>(matchGameManager);
    Know<FTUEMatchGameUnlimitedBoostAugmentation>();
    Know<FTUEMatchGameHintDisableAugmentation>();
    Know<FTUEMatchGameQuitButtonDisableAugmentation>();
    Know<FTUEMatchGameHoldFTUEModeAugmentation>(matchGameManager);
}

std::shared_ptr<IFTUEAugmentation> FTUEAugmentationFactory::CreateAugmentationForInfo(const IFTUEAugmentationInfo& info) const {
    const auto found = m_factoryDelegates.find(typeid(info));
    if (found == m_factoryDelegates.end()) {
        foundation::LogUtils::ErrorLog("couldn't create augmentation for " + engine::TypeRegistry::NameOf(info));
    }
    return found->second(info);
}

}  // namespace tutorial
