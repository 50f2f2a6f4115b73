#pragma once

#include <memory>
#include <source_location>
#include <string>
#include <vector>

#include "engine/base/enum_names.h"
#include "engine/base/ordered.h"
#include "engine/data/fields.h"
#include "kit/framework/arbitration/arbitrator.h"

namespace framework {

// One party's wish for one element of a set, such as the HUD's: "show the lives, with this bid".
template <class IdT, class BidT, class ValueT>
struct ArbitrationPreferences {
    IdT id{};
    BidT bid{};
    ValueT val{};
    std::string name;  // names the party that has the wish: by default the source file of its screen

    void Describe(engine::Fields& f) { f("ID", id)("Bid", bid)("Val", val); }
    friend bool operator==(const ArbitrationPreferences&, const ArbitrationPreferences&) = default;
};

// One arbitrator for each element of an enumeration. Changes of value are held back until its owner calls Update, once a
// frame, so that screens which come and go within a frame make an element move at most once.
template <class EnumType, class BidT, class ValueT>
class EnumArbitrationManager {
public:
    using Preferences = ArbitrationPreferences<EnumType, BidT, ValueT>;
    using PreferencesList = engine::List<Preferences>;

    explicit EnumArbitrationManager(ValueT defaultValue = {}) : m_globalDefaultValue(std::move(defaultValue)) {}

    // Raised with an element and its new value; heard by those who listened before Init.
    engine::Listeners<EnumType, const ValueT&> ArbitratorChanged;
    // Raised after an Update that changed something.
    engine::Listeners<> ArbitrationChanged;

    // Makes the arbitrators, once. Until an element first changes, it has the default value.
    void Init() {
        if (!m_arbitrators.empty()) throw engine::Error("The arbitration is initialised already");
        m_listeners = ArbitratorChanged;
        for (EnumType id : engine::EnumValues<EnumType>()) {
            m_arbitrators.push_back(std::make_unique<Arbitrator>(id, m_globalDefaultValue, m_pendingContestantChanges));
        }
    }

    // Adds a party's preferences. One that was added twice has to be removed twice.
    void AddContestants(const PreferencesList& preferences, const std::string& name = {}) {
        for (const Preferences& preference : preferences) AddContestant(preference, name);
    }
    void RemoveContestants(const PreferencesList& preferences) {
        for (const Preferences& preference : preferences) RemoveContestant(preference);
    }
    void AddContestant(const Preferences& preference, const std::string& name = {}) {
        if (auto contestant = Bid(preference, name)) m_contestants.Add({preference, std::move(contestant)});
    }
    void RemoveContestant(const Preferences& preference) {
        const auto last =
            std::find_if(m_contestants.rbegin(), m_contestants.rend(), [&](const auto& present) { return present.first == preference; });
        if (last == m_contestants.rend()) return;
        const auto contestant = last->second;
        m_contestants.erase(std::next(last).base());
        Find(preference.id)->RemoveContestant(contestant);
    }

    // Adds preferences for a party that withdraws exactly what it has added, also where others wish the same. Nobody else can
    // withdraw them.
    using Bids = std::vector<std::shared_ptr<const ArbitrationContestant<BidT, ValueT>>>;
    Bids AddBids(const PreferencesList& preferences) {
        Bids bids;
        for (const Preferences& preference : preferences) {
            if (auto bid = Bid(preference, {})) bids.push_back(std::move(bid));
        }
        return bids;
    }
    void RemoveBids(const Bids& bids) {
        for (const auto& bid : bids) {
            for (const auto& arbitrator : m_arbitrators) arbitrator->RemoveContestant(bid);
        }
    }

    ValueT CurrentValue(EnumType id) const { return Find(id)->CurrentValue(); }

    // Tells of the changes since the last call, in the order in which the elements first changed. What listeners add or remove is told of
    // next time.
    void Update() {
        if (m_pendingContestantChanges.empty()) return;
        const auto changes = std::exchange(m_pendingContestantChanges, {});
        for (const auto& [id, value] : changes) m_listeners.RaiseEach("ArbitratorChanged", id, value);
        ArbitrationChanged.RaiseEach("ArbitrationChanged");
    }

    // Makes the same wish for all elements, except where an addition bids more.
    static PreferencesList All(BidT bid, ValueT val = {}, const PreferencesList& addition = {},
                               std::source_location caller = std::source_location::current()) {
        PreferencesList all;
        for (EnumType id : engine::EnumValues<EnumType>()) all.Add({id, bid, val, caller.file_name()});
        for (const Preferences& added : addition) {
            for (Preferences& present : all) {
                if (present.id == added.id && added.bid > present.bid) present = added;
            }
        }
        return all;
    }

private:
    using PendingChanges = engine::OrderedMap<EnumType, ValueT>;

    class Arbitrator : public SortedListArbitrator<BidT, ValueT> {
    public:
        Arbitrator(EnumType id, const ValueT& defaultValue, PendingChanges& changes)
            : SortedListArbitrator<BidT, ValueT>(true, defaultValue), id(id), m_changes(changes) {}
        const EnumType id;

    protected:
        void OnValueChanged(const ValueT& value) override { m_changes.Set(id, value); }

    private:
        PendingChanges& m_changes;
    };

    // Adds a wish to the element's arbitrator and returns it; none for an element that nobody arbitrates.
    std::shared_ptr<const ArbitrationContestant<BidT, ValueT>> Bid(const Preferences& preference, const std::string& name) {
        Arbitrator* arbitrator = Find(preference.id);
        if (!arbitrator) return nullptr;
        auto contestant = std::make_shared<const ArbitrationContestant<BidT, ValueT>>(preference.bid, preference.val, name);
        arbitrator->AddContestant(contestant);
        return contestant;
    }
    Arbitrator* Find(EnumType id) const {
        for (const auto& arbitrator : m_arbitrators) {
            if (arbitrator->id == id) return arbitrator.get();
        }
        return nullptr;
    }

    const ValueT m_globalDefaultValue;
    std::vector<std::unique_ptr<Arbitrator>> m_arbitrators;
    // Wishes whose party withdraws them by naming equal preferences.
    engine::List<std::pair<Preferences, std::shared_ptr<const ArbitrationContestant<BidT, ValueT>>>> m_contestants;
    PendingChanges m_pendingContestantChanges;
    engine::Listeners<EnumType, const ValueT&> m_listeners;
};

}  // namespace framework
