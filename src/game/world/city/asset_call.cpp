#include "game/world/city/asset_call.h"

#include "engine/assets/asset.h"
#include "engine/data/fields.h"
#include "engine/data/members.h"

namespace world {

void AssetCall::Run() const {
    if (!target) return;
    engine::Guarded(target->Name(), [&] {
        if (!engine::RunOperation(*target, *this)) throw engine::Error("There is no operation " + name + " to call");
    });
}

void AssetCall::Describe(engine::Fields& f) {
    f("Target", target);
    OperationCall::Describe(f);
}

}  // namespace world
