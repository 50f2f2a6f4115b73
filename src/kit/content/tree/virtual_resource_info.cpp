/*
 * Copies records together with all that they hide, and reads the parts of their names; the
 * questions of how they load go on to VirtualUtils.
 */
#include "kit/content/tree/virtual_resource_info.h"

#include <fmt/core.h>

#include "kit/content/tree/virtual_utils.h"

namespace content {

// Hidden records are copied by this same constructor, one after another, so a chain of three
// yields three new records and a chain without an end would never finish. The folder link still
// leads to the original's folder.
VirtualResourceInfo::VirtualResourceInfo(const VirtualResourceInfo& other)
    : Type(other.Type),
      Pack(other.Pack),
      Priority(other.Priority),
      AssetBundle(other.AssetBundle),
      Hides(other.Hides ? std::make_shared<VirtualResourceInfo>(*other.Hides) : nullptr),
      Disabled(other.Disabled),
      m_name(other.m_name),
      m_fileSystemPath(other.m_fileSystemPath),
      m_virtualFolder(other.m_virtualFolder) {}

// The last point counts: Icon.min.png gives Icon.min here and png as its extension.
std::string_view VirtualResourceInfo::NameWithoutExtension() const { return std::string_view(m_name).substr(0, m_name.rfind('.')); }

std::string_view VirtualResourceInfo::Extension() const {
    const std::size_t point = m_name.rfind('.');
    return point == std::string::npos ? std::string_view() : std::string_view(m_name).substr(point + 1);
}

bool VirtualResourceInfo::CanLoadAsAsset() const { return VirtualUtils::CanLoadVirtualResourceTypeAsAsset(*this); }

bool VirtualResourceInfo::CanLoadAsData() const { return VirtualUtils::CanLoadVirtualResourceTypeAsData(*this); }

std::string VirtualResourceInfo::GetStructureString() const {
    return fmt::format("{} ({}{})", m_name, VirtualUtils::GetSymbolForVirtualResourceType(Type), Disabled ? " (Disabled)" : "");
}

}  // namespace content
