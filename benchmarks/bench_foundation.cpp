/*
 * Times how DataStoreManager writes and reads back one record filled with 3200 account values.
 * Device holds the whole setup: it fills the record and saves it once when it is made, so both
 * benchmarks start with a stored file. SaveAccount then changes a value and commits in each round,
 * while ReadAccount registers the record with a new manager over the same file systems, which has
 * nothing in memory yet. Both report the stored size beside the time.
 */
#include <benchmark/benchmark.h>
#include <filesystem>

#include "engine/app/device_clock.h"
#include "engine/data/fields.h"
#include "kit/foundation/account/base_data.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/records/data_store_manager.h"

// Saving and reading a player's account of realistic size, some 100 KB of JSON, in its encrypted file: under 5 ms each.

namespace foundation {
namespace {

class Clock : public engine::IDeviceClock {
public:
    engine::DateTime UtcNow() const override { return engine::DateTime::Utc(2026, 1, 1); }
    engine::TimeSpan UtcOffsetAt(engine::DateTime) const override { return {}; }
    std::int64_t MonotonicTicks() const override { return 0; }
    engine::TimeSpan Uptime() const override { return {}; }
};

class PlayerRecord : public DataStoreBase {
public:
    // CountBytes spells this name out in its path, so the two must change together.
    static constexpr const char* k_typeName = "Benchmark.PlayerRecord";

    BaseData account;

    void Describe(engine::Fields& f) override { f("AccountData", account); }
};

void Fill(BaseData& account) {
    for (int i = 0; i < 400; ++i) {
        const std::string key = std::to_string(i);
        account.Ints().Set("Statistics_LevelAttempts_" + key, i * 977);
        account.Ints().Set("Inventory_Item_" + key, i);
        account.Floats().Set("Progress_Event_" + key, static_cast<float>(i) / 7);
        account.Strings().Set("Board_Building_" + key, "Hotel level " + key + " with its owner's name");
        account.Bools().Set("Tutorial_Seen_" + key, i % 2 == 0);
        // Each part stays in its valid range: i = 399 gives 8 January, 15:39.
        account.Dates().Set("LastVisit_Shop_" + key, engine::DateTime::Utc(2026, 1, 1 + i % 28, i % 24, i % 60));
        account.Durations().Set("PlayTime_Day_" + key, engine::TimeSpan::Minutes(i));
        account.Tags().Set("Campaign_Offered_" + key, true);
    }
}

struct Device {
    // The order of the members matters: the file systems need the folder and the clock, the
    // manager needs both file systems, and the record comes from the manager.
    const std::string folder = (std::filesystem::temp_directory_path() / "bench_foundation").string();
    Clock clock;
    UnencryptedFileSystem files{folder};
    EncryptedFileSystem encrypted{folder, "a pass phrase", clock};
    DataStoreManager manager{files, encrypted};
    std::shared_ptr<PlayerRecord> record = manager.RegisterDeviceStorage<PlayerRecord>();

    Device() {
        Fill(record->account);
        Save();
    }
    ~Device() { std::filesystem::remove_all(folder); }

    void Save() {
        record->account.PrepareForSave();
        manager.Commit<PlayerRecord>();
    }
    void CountBytes(benchmark::State& state) const {
        state.counters["KB"] = static_cast<double>(files.LoadFile("Datastores/Benchmark.PlayerRecord.ds").size()) / 1000;
    }
};

void SaveAccount(benchmark::State& state) {
    Device device;
    int coins = 0;
    for (auto _ : state) {
        // A new number each time, so that no save finds the account unchanged.
        device.record->account.Ints().Set("Coins", ++coins);
        device.Save();
    }
    device.CountBytes(state);
}
BENCHMARK(SaveAccount)->Unit(benchmark::kMillisecond);

void ReadAccount(benchmark::State& state) {
    Device device;
    for (auto _ : state) {
        DataStoreManager manager(device.files, device.encrypted);
        // Looks up the last key that Fill sets; DoNotOptimize keeps the unused result from being
        // optimized away.
        benchmark::DoNotOptimize(manager.RegisterDeviceStorage<PlayerRecord>()->account.Ints().GetValueOrDefault("Inventory_Item_399"));
    }
    device.CountBytes(state);
}
BENCHMARK(ReadAccount)->Unit(benchmark::kMillisecond);

}  // namespace
}  // namespace foundation

BENCHMARK_MAIN();
