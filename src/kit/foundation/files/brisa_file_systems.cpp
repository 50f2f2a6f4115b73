/*
 * Binds a pair of file systems, one plain and one encrypted, to the folder for persistent data or
 * to the cache; the base builds both over it.
 */
#include "kit/foundation/files/brisa_file_systems.h"

#include "engine/app/folders.h"

namespace foundation {

BrisaFSPersistentData::BrisaFSPersistentData(const engine::Folders& folders, std::string passPhrase, const engine::IDeviceClock& clock)
    : BrisaFileSystemsBase(folders.PersistentData(), std::move(passPhrase), clock) {}

BrisaFSCache::BrisaFSCache(const engine::Folders& folders, std::string passPhrase, const engine::IDeviceClock& clock)
    : BrisaFileSystemsBase(folders.Cache(), std::move(passPhrase), clock) {}

}  // namespace foundation
