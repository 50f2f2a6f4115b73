#pragma once

#include "engine/base/ref.h"
#include "engine/scene/component.h"

namespace foundation {

class IFileSystem;

// Hands the two file systems to a screen that can run on its own, without the game's services.
class RequiresFileSystems : public engine::Component {
public:
    // The two file systems; none until they are set.
    engine::Maybe<IFileSystem> UnencryptedFileSystem() const { return m_unencrypted; }
    engine::Maybe<IFileSystem> EncryptedFileSystem() const { return m_encrypted; }

    // Sets the two file systems of an object; does nothing for one without this component.
    static void SetRequiredFileSystems(engine::SceneObject& object, IFileSystem& unencrypted, IFileSystem& encrypted);

private:
    engine::Maybe<IFileSystem> m_unencrypted;
    engine::Maybe<IFileSystem> m_encrypted;
};

}  // namespace foundation
