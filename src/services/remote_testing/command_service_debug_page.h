#pragma once

#include "engine/base/task.h"
#include "kit/debug/debug_menu_page.h"

namespace engine {
class Image;
struct TypeEntry;
}  // namespace engine

namespace remote_testing {

class IWebsocketCommand;
class WebsocketCommandService;

// A command that the page can run.
class RegisteredCommandItem : public engine::Component {
public:
    void Setup(const std::string& key, std::unique_ptr<IWebsocketCommand> command);
    void ExecuteCommand();

    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::Label> m_commandName, m_commandKey;
    std::shared_ptr<IWebsocketCommand> m_command;
};

// Lists the commands that the backend's testers can have this device do, tries them, and opens and closes the connection.
class CommandServiceDebugPage : public debug::DebugMenuPage {
public:
    void Init();
    void StopListening();

    void OnPageOpened() override;
    void Describe(engine::Fields& f) override;

protected:
    void OnCreated() override;

private:
    engine::Task<> ShowOutcome(engine::Task<bool> request, engine::Image& button);
    void RemoveRegisteredTypesFromAvailableCommands();
    void RemoveAllItems();
    void SetupCommandLists();
    void ApplyConnectionStatusLabelUpdate();

    engine::Shared<engine::Template> m_registeredItemTemplate, m_unregisteredItemTemplate;
    engine::Ref<engine::SceneObject> m_registeredCommandListView, m_unregisteredCommandListView;
    engine::Ref<engine::Image> m_initButton, m_stopListeningButton;
    engine::Ref<engine::Label> m_connectedStatusText;
    engine::Maybe<WebsocketCommandService> m_service;  // absent in a game without the command service
    std::vector<const engine::TypeEntry*> m_unregisteredCommands;
};

}  // namespace remote_testing
