#include "app/qa/content/content_check.h"
#include "app/qa/content/names.h"
#include "engine/animation/clip.h"
#include "engine/animation/clip_binding.h"
#include "engine/assets/asset_reader.h"
#include "engine/assets/assets.h"
#include "engine/data/members.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/template.h"
#include "kit/presentation/animation/animation_fsm_mono.h"

namespace qa {

Problems CheckClips(const Content& content) {
    Problems problems;
    Words bases;  // templates that others are made from; what they lack themselves may come with those, which are checked, too
    for (const auto& [path, file] : ReadRecords(content, "")) bases.merge(TextsIn(file, "Template"));
    const Words operations = FoundIn(content.program, "\"", "\"");
    std::vector<std::shared_ptr<engine::Asset>> held;  // keeps the assets in memory, so that each is loaded only once
    for (const std::string& path : content.assets.List("")) {
        const auto& asset = held.emplace_back(content.assets.LoadAny(path));
        if (const auto* clip = dynamic_cast<const engine::Clip*>(asset.get())) {
            for (const engine::OperationCall& event : clip->Events()) {
                if (!operations.empty() && !event.name.empty() && !operations.contains(event.name))
                    problems.push_back(path + ": Events: there is nothing called \"" + event.name + "\" to call");
            }
        }
        const auto* read = dynamic_cast<const engine::Template*>(asset.get());
        if (!read || !read->Original() || bases.contains(path)) continue;
        engine::AssetReader reader(content.engine);
        for (const auto* animation : read->Original()->FindAllInChildren<presentation::AnimationFSMMono>()) {
            reader.SetSubject(animation->Object().Name());
            const Value members = engine::WriteMembers(*animation);
            for (const std::string& state : KeysOf(MemberAt(members, {"States"}))) {
                // Only the clips' members are checked here. Several objects can share a clip, and not each of them needs to have
                // all the operations that its events call.
                if (const auto clip = animation->TryGetClipForState(state)) engine::ClipBinding(animation->Object(), clip, reader);
            }
        }
        for (const std::string& problem : reader.Problems()) problems.push_back(path + ": " + problem);
    }
    return problems;
}

}  // namespace qa
