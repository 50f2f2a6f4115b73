/*
 * Ties a medallion in the HUD to the sale it stands for. The mono holds the scene parts, the view
 * drives them from the sales service, and the button's input turns a tap into the popup's flow
 * state. Mono and view refer to each other: the view receives its mono on construction and enters
 * itself there, which is how the input learns the sale.
 */
#pragma once

#include "game/hud/medallions/medallion_factory.h"
#include "game/hud/medallions/medallion_input.h"
#include "game/hud/medallions/timed_medallion.h"
#include "rules/shop/sales_service.h"

namespace engine {
class Image;
}

namespace shop {

class SalesMedallionView;

class SalesTimedMedallionMono : public hud::TimedMedallionMono {
public:
    engine::Ref<framework::FIButton> Button;
    // The member bears the name of its type, so the type has to be written with its namespace.
    engine::Ref<shop::SalesMedallionView> SalesMedallionView;

    void SetNotificationImageState(bool isShown);
    void SetConnectionImageState(bool isShown);
    // Shows whether the sale is active. An active medallion sways; any other rests in its grey look.
    void SetActiveState(bool isActive);
    void ConfigureVisualsFromGMCEvent(const events::IDynamicOfferEvent& event);

    void Describe(engine::Fields& f) override;

private:
    // May be unset; SetActiveState then switches only the parents.
    engine::Ref<presentation::AnimationFSMMono> m_medallionAnimationFsmMono;
    engine::Ref<engine::SceneObject> m_notificationObject, m_connectionIssueObject, m_activeParent, m_inactiveParent;
    engine::Ref<engine::Image> m_buttonImage, m_activeLabelImage, m_inactiveLabelImage;
    engine::Ref<engine::Image> m_icon1Image, m_icon2Image, m_icon3Image, m_icon4Image;
};

// The medallion's button. It opens the sale's popup.
class FISalesMedallion : public hud::FIEventMedallion {
public:
    engine::Maybe<framework::FlowState> TryCreateNextFlowState(world::WorldSceneServices& services) override;
    void Describe(engine::Fields& f) override;

private:
    // Tells the player why a tap opened nothing: no connection, or a popup that may not be shown
    // now.
    engine::Ref<hud::MessageDisplayer> m_messageDisplayer;
    engine::Ref<SalesTimedMedallionMono> m_salesTimedMedallionMono;
};

// Stands in the HUD for as long as its sale runs.
class SalesMedallionView : public hud::TimedMedallionView, public hud::IInteractiveMedallion {
public:
    SalesMedallionView(std::string medallionId, std::string saleId, world::WorldSceneServices& services, SalesTimedMedallionMono& mono);

    const std::string& SaleId() const { return m_saleId; }
    const std::string& MedallionId() const override { return m_medallionId; }
    framework::IFlowInput& FlowInputComponent() const override { return *m_salesMono->Button; }

    void Update() override;
    void DestroyMedallion() override;

protected:
    // A sale without a known end time yields a default DateTime.
    engine::DateTime EndTime() const override { return m_salesService.TryGetEndTimeForSale(m_saleId).value_or(engine::DateTime{}); }
    void UpdateTimerLabel() override;

private:
    void UpdateMedallionVisuals(const std::string& activeSaleId);
    void DestroyMedallionIfMatchingSaleId(const std::string& saleId);
    void RefreshNotification(int count);
    void OnConnectionStatusChanged(bool isConnected);

    const std::string m_medallionId, m_saleId;
    shop::SalesService& m_salesService;
    const engine::Ref<SalesTimedMedallionMono> m_salesMono;
    // Must stay declared after m_saleId and m_salesService, because its initialiser reads both and
    // members are initialised in the order of declaration.
    shop::SalesNotificationEvaluator m_notificationEvaluator;
    // Set when Update has checked the availability, which it does a single time.
    bool m_wereEventDependenciesConsidered = false;
};

// Makes the medallions that running sales lack: the highest priority first, and in each category no more than it allows, but at
// least one.
class SalesMedallionCreator : public hud::MedallionFactory {
public:
    // Takes the place of a sale id when the path of the fallback prefab is built.
    static constexpr const char* k_defaultSalesMedallionID = "DynamicOfferEvent";

    // Creation can add to medallions already present, since TryCreateMedallionViews leaves out the
    // sales that have one.
    bool AdditiveCreationSupported() const override { return true; }
    hud::MedallionViewList TryCreateMedallionViews(const std::string& identifier, hud::MedallionViewHolderMono& holders,
                                                   world::WorldSceneServices& services, const hud::MedallionViews& existing) override;

private:
    // Gives null when the sale waits for its event's reskin or when neither prefab can be loaded.
    static std::shared_ptr<SalesMedallionView> Create(const std::string& identifier, const std::string& saleId,
                                                      world::WorldSceneServices& services, engine::SceneObject& parent);
};

}  // namespace shop
