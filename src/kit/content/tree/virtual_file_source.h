#pragma once

#include "engine/assets/assets.h"
#include "engine/base/ref.h"
#include "kit/content/tree/content_abstraction_system.h"

namespace content {

// Lets the engine load everything by its place in the virtual tree. Files that the tree finds among the app's built-in
// resources under the same path are left to the engine, which knows them already.
class VirtualFileSource : public engine::IFileSource {
public:
    explicit VirtualFileSource(ContentAbstractionSystem& cas) : m_cas(cas) {}

    std::optional<std::string> Read(const std::string& file) const override;
    std::vector<engine::SourceFile> List() const override;
    int Revision() const override { return m_cas ? m_cas->Revision() : -1; }

private:
    void ListFolder(const VirtualFolderInfo& folder, const std::string& path, std::vector<engine::SourceFile>& files) const;
    void ListResource(const VirtualResourceInfo& resource, const std::string& path, std::vector<engine::SourceFile>& files) const;
    std::string Locate(const VirtualResourceInfo& resource, const std::string& path) const;

    engine::Ref<ContentAbstractionSystem> m_cas;
};

}  // namespace content
