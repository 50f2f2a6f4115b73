#pragma once

#include <filesystem>

#include "engine/base/date_time.h"
#include "engine/base/ordered.h"
#include "services/inventory/store/store_platform.h"

namespace engine {
class Engine;
class Fields;
}  // namespace engine

namespace stand_ins {

class TestSheets;

// A phone's store in which no money moves: the tester chooses on a sheet how each purchase goes. Its prices stand in
// stand_in_content/store/, and its orders in a file beside the player's folder, so that they outlast the game.
class StandInStore : public engine::Living, public inventory::IStorePlatform {
public:
    enum class OrderState { Deferred, Paid, Confirmed };

    struct Record {
        std::string transactionId, productId, accountId;
        OrderState state{};
        bool isFulfilled = false;

        void Describe(engine::Fields& f);
    };

    StandInStore(engine::Engine& engine, TestSheets& sheets);

    const engine::List<Record>& Orders() const { return m_orders; }

    // Switches for tests.
    bool failsToConnect = false;
    bool failsToFetchProducts = false;
    bool failsToPurchase = false;
    bool losesAnswers = false;  // the game isn't told of orders that are paid
    bool losesConfirmations = false;
    engine::TimeSpan timeUntilApproval = engine::TimeSpan::Seconds(10);

    engine::Task<> InitialiseCloudServices(std::string environment) override;
    engine::Task<> Connect() override;
    engine::List<inventory::ProductDefinition> DefaultCatalogue() const override;
    engine::Task<> FetchProducts(engine::List<inventory::ProductDefinition> definitions) override;
    std::optional<inventory::StoreProduct> FindProduct(const std::string& id) const override;
    void SetAccountId(const std::string& accountId) override { m_accountId = accountId; }
    void Purchase(const inventory::StoreProduct& product) override;
    engine::Task<engine::List<inventory::Order>> FetchPurchases() override;
    void Confirm(const inventory::Order& order) override;
    void NotifyFulfillment(const std::string& transactionId) override;
    engine::Task<> RestoreTransactions() override;

private:
    struct Catalogue {
        std::string currencyCode, currencySign;
        engine::OrderedMap<std::string, double> prices;  // by product
        engine::List<std::string> shippedWithApp;

        void Describe(engine::Fields& f);
    };

    engine::Task<> AskHowItGoes(std::string productId);
    engine::Task<> AskForApproval(Record order);
    void Keep(Record order, OrderState state);
    Record& Find(const std::string& transactionId);
    void Save() const;

    inventory::StoreProduct ProductOf(const std::string& id) const;
    inventory::Order OrderOf(const Record& record) const;
    std::string ReceiptOf(const Record& record) const;

    engine::Engine& m_engine;
    TestSheets& m_sheets;
    const std::filesystem::path m_file;
    Catalogue m_catalogue;
    engine::List<Record> m_orders;
    engine::OrderedSet<std::string> m_fetched;
    std::string m_accountId;
};

}  // namespace stand_ins
