/*
 * Builds a page of the debug menu that lists the defined sales and what each is for this player.
 * The ids come from a copy of the remote settings, while the details of each sale are asked of the
 * sales service. Each sale becomes an entry, and the entry fills itself with rows of name and
 * value: first the definition, then the player's state, then the offer of his active segment.
 * Refreshing throws the entries away and makes them again.
 */
#include "engine/base/enum_names.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/created_rows.h"
#include "kit/debug/debug_menu_page.h"
#include "kit/debug/menu_note.h"
#include "kit/foundation/texts/culture_info.h"
#include "kit/framework/roots/app_mono.h"
#include "rules/shop/sales_service.h"
#include "rules/shop/shop_service.h"
#include "services/settings/remote_settings_service.h"

namespace shop {

namespace {

// These must stand above the templates that call them, since for built-in types only functions
// declared earlier are found. Text has to come in as std::string: a bare string literal would turn
// to bool and read "True".
std::string ToText(bool value) { return value ? "True" : "False"; }
std::string ToText(int value) { return std::to_string(value); }
std::string ToText(const std::string& value) { return value; }
// The invariant culture makes dates read the same whatever language the device uses.
std::string ToText(engine::DateTime value) { return foundation::CultureInfo::InvariantCulture()->FormatDateTime(value); }
std::string ToText(engine::TimeSpan value) { return value.ToText(); }

// A row with a name and its value.
class ParameterItemMono : public engine::Component {
public:
    void Init(const std::string& parameterName, const std::string& parameterValue) {
        m_parameterNameText->SetText(parameterName);
        m_parameterValueText->SetText(parameterValue);
    }

    void Describe(engine::Fields& f) override { f("ParameterNameText", m_parameterNameText)("ParameterValueText", m_parameterValueText); }

private:
    engine::Ref<engine::Label> m_parameterNameText, m_parameterValueText;
};

// One sale: how it is defined, how far it has come for the player, and what he is offered.
class SaleEntryMono : public engine::Component {
public:
    // Any of the three lookups may find nothing; its block of rows is then left out and the others
    // still appear. Call it once for each entry, because rows are added and not cleared here.
    void Initialise(const shop::SalesService& sales, const std::string& saleId) {
        const auto segment = sales.TryGetSaleItemDataForActiveSegment(saleId);
        const auto state = sales.TryGetSaleItemState(saleId);
        InitialiseSaleIDLabel(saleId, segment, state);
        if (const auto sale = sales.TryGetSaleItem(saleId)) AddDefinition(*sale);
        if (state) AddState(*state);
        if (segment) AddSegment(*segment);
    }

    void Describe(engine::Fields& f) override { f("SaleIdLabel", m_saleIdLabel)("ParameterItemTemplate", m_parameterItemTemplate); }

private:
    void InitialiseSaleIDLabel(const std::string& saleId, engine::Maybe<const SaleItemData> segment,
                               engine::Maybe<const shop::SaleItemState> state) {
        // The segment is looked at first. Without one the sale "x" reads "x (Not triggered)", even
        // if a state exists, whose rows are still listed. With a segment but no state it reads "x
        // (Not in active list)", and with both it shows the name of the state.
        std::string note = " (Not triggered)";
        if (segment) note = state ? " (" + engine::EnumName(state->State) + ")" : " (Not in active list)";
        m_saleIdLabel->SetText(saleId + note);
    }

    template <class T>
    void AddParameter(const char* name, const T& value) {
        // The rows are created under the entry's own object, so they belong to the entry and not
        // to the page.
        Object().GetStage().Create(*m_parameterItemTemplate, &Object()).template Find<ParameterItemMono>()->Init(name, ToText(value));
    }
    template <class T>
    void AddIfSet(const char* name, const T& value) {
        // A value equal to its type's default counts as not set: a number of 0 gives no row, 3600
        // gives one. Values for which zero is worth seeing, such as PurchaseLimit, go straight to
        // AddParameter.
        if (value != T()) AddParameter(name, value);
    }

    void AddDefinition(const SaleItem& sale) {
        AddParameter("HasMedallion", sale.HasMedallion);
        AddParameter("MedallionPriority", sale.MedallionPriority);
        AddParameter("SaleCategory", sale.SaleCategory);
        AddParameter("SalesPopupPriority", sale.SalesPopupPriority);
        AddIfSet("StartTime", sale.StartTime);
        AddIfSet("EndTime", sale.EndTime);
        AddParameter("RepeatingSale", sale.RepeatingSale);
        // A cooldown has a meaning only for a sale that repeats, so other sales get no row for it.
        if (sale.RepeatingSale) AddParameter("RepeatingSaleCooldown", sale.RepeatingSaleCooldown);
    }

    // The prefix keeps these rows apart from the definition's, since both have an EndTime and the
    // two may differ.
    void AddState(const shop::SaleItemState& state) {
        AddParameter("[state] SegmentId", state.SegmentId);
        AddIfSet("[state] EndTime", state.EndTime);
        AddIfSet("[state] SalesPopupNextAvailableTime", state.SalesPopupNextAvailableTime);
        AddIfSet("[state] RepeatTime", state.RepeatTime);
        AddParameter("[state] NumTimesPackIDPurchased", state.NumTimesPackIDPurchased);
    }

    void AddSegment(const SaleItemData& segment) {
        const auto shop = framework::AppMono::Service<ShopService>();
        AddParameter("[seg] PackID", segment.SaleBundle.packID);
        // The product id is not in the segment; the shop service works it out from the bundle.
        AddParameter("[seg] ProductID", shop->ProductID(segment.SaleBundle));
        AddIfSet("[seg] DurationInSeconds", segment.DurationInSeconds);
        AddParameter("[seg] PopupCooldownInSeconds", segment.PopupCooldownInSeconds);
        AddParameter("[seg] PurchaseLimit", segment.PurchaseLimit);
        // ToText has no overload for enums, so the value is turned into its name first.
        AddParameter("[seg] PopupStrategy", engine::EnumName(segment.PopupStrategy));
        AddParameter("[seg] ExpireWhenPrequisitesNotMet", segment.ExpireWhenPrequisitesNotMet);
        const SaleItemViewData& view = segment.SaleItemViewData;
        AddParameter("[seg] DiscountPercentage", view.DiscountPercentage);
        AddParameter("[seg] VisibleInCuratedShop", view.VisibleInCuratedShop);
        AddParameter("[seg] OrderInCuratedShop", view.OrderInCuratedShop);
        AddParameter("[seg] VisibleInFullShop", view.VisibleInFullShop);
        AddParameter("[seg] OrderInFullShop", view.OrderInFullShop);
    }

    engine::Ref<engine::Label> m_saleIdLabel;
    engine::Shared<engine::Template> m_parameterItemTemplate;
};

// All sales that the remote settings define, as they are for this player.
class SalesDebugPage : public debug::DebugMenuPage {
public:
    void OnPageOpened() override {
        DebugMenuPage::OnPageOpened();
        Initialise();
    }

    void Describe(engine::Fields& f) override {
        DebugMenuPage::Describe(f);
        f("SalesParent", m_salesParent)("SaleEntryTemplate", m_saleEntryTemplate);
        // The name in the data and the method differ here: InitialiseView calls Refresh, which
        // also shows a note, and not Initialise.
        f("InitialiseView", &SalesDebugPage::Refresh)("OnSalesButtonPressed", &SalesDebugPage::ToggleSalesVisibility);
    }

private:
    // Runs at each opening and sets up what InitialiseSales needs, so it has to come before any
    // refresh.
    void Initialise() {
        m_salesService = framework::AppMono::Service<shop::SalesService>();
        const auto remoteSettings = foundation::ServiceManager::Get<settings::RemoteSettingsService>();
        // Held by value, so the list of ids stays as it was when the page opened. Refresh does not
        // fetch it again; opening the page anew does.
        m_salesSettingsModel = remoteSettings->GetDataModelCopy<SalesSettingsModel>();
        InitialiseSales();
    }

    void Refresh() {
        // Asks the sales service again for each sale, so a purchase or a change of state since the
        // last listing shows up.
        InitialiseSales();
        debug::MenuNote::Show(Object().GetStage(), "The sales are listed anew.");
    }
    void InitialiseSales() {
        // Cleared before the test for settings, so that without any the page is empty and does not
        // keep old entries.
        m_saleEntries.Clear();
        if (!m_salesSettingsModel) return;
        for (const SaleItem& sale : m_salesSettingsModel->SaleItems) {
            // Only the id is taken from the copied settings; the entry looks up the definition
            // itself. The service is used here without a test and must have been fetched by
            // Initialise.
            m_saleEntries.Create(*m_saleEntryTemplate, *m_salesParent).Find<SaleEntryMono>()->Initialise(*m_salesService, sale.SaleId);
        }
    }

    void ToggleSalesVisibility() { m_salesParent->SetActive(!m_salesParent->IsActive()); }

    engine::Ref<engine::SceneObject> m_salesParent;
    engine::Shared<engine::Template> m_saleEntryTemplate;
    // Const, as the page only reads the sales and cannot change them through this.
    engine::Maybe<const shop::SalesService> m_salesService;
    std::optional<SalesSettingsModel> m_salesSettingsModel;
    debug::CreatedRows m_saleEntries;
};

// The row and the entry need registering as well as the page, since Describe is how their labels
// and templates are bound.
const engine::Registered<ParameterItemMono> s_parameterItem;
const engine::Registered<SaleEntryMono> s_saleEntry;
const engine::Registered<SalesDebugPage> s_salesDebugPage;

}  // namespace

}  // namespace shop
