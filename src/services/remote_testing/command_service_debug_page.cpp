/*
 * Shows which remote commands the service has registered and which command types exist without
 * being registered, and lets the user run the former. OnCreated finds the service and the known
 * types, and each opening of the page rebuilds both lists from them. The buttons start or stop the
 * service's connection, and ShowOutcome reports the result once it is there. A game without the
 * service still gets the page, with empty lists and a label that says so.
 */
#include "services/remote_testing/command_service_debug_page.h"

#include <algorithm>

#include "engine/data/fields.h"
#include "engine/draw/image.h"
#include "engine/draw/text/label.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "kit/debug/request_colours.h"
#include "services/remote_testing/websocket_command_service.h"

namespace remote_testing {

static const engine::Registered<RegisteredCommandItem> s_registeredCommandItem;
static const engine::Registered<CommandServiceDebugPage> s_commandServicePage;

void RegisteredCommandItem::Describe(engine::Fields& f) {
    f("CommandName", m_commandName)("CommandKey", m_commandKey)("ExecuteCommand", &RegisteredCommandItem::ExecuteCommand);
}

void RegisteredCommandItem::Setup(const std::string& key, std::unique_ptr<IWebsocketCommand> command) {
    // The reference is taken before the move below, which leaves the pointer empty. Through it
    // typeid sees the command's concrete class, not the interface.
    const IWebsocketCommand& registered = *command;
    m_commandKey->SetText(key);
    // The class has to be in the type registry, as the entry that is found is used directly.
    m_commandName->SetText(engine::TypeRegistry::Find(typeid(registered))->shortName);
    m_command = std::move(command);
}

// Setup has to come first, since m_command is empty until then.
void RegisteredCommandItem::ExecuteCommand() { m_command->Execute(); }

void CommandServiceDebugPage::Describe(engine::Fields& f) {
    DebugMenuPage::Describe(f);
    f("RegisteredItemTemplate", m_registeredItemTemplate)("UnregisteredItemTemplate", m_unregisteredItemTemplate);
    f("RegisteredCommandListView", m_registeredCommandListView)("UnregisteredCommandListView", m_unregisteredCommandListView);
    f("InitButton", m_initButton)("StopListeningButton", m_stopListeningButton)("ConnectedStatusText", m_connectedStatusText);
    f("Init", &CommandServiceDebugPage::Init)("StopListening", &CommandServiceDebugPage::StopListening);
}

void CommandServiceDebugPage::OnCreated() {
    m_service = foundation::ServiceManager::Get<WebsocketCommandService>();
    // Taken once, when the page is created. Later openings only take types out of this list, so a
    // type that was registered at one opening isn't offered as unregistered at a later one.
    m_unregisteredCommands = engine::TypeRegistry::AllOf<IWebsocketCommand>();
}

void CommandServiceDebugPage::OnPageOpened() {
    // Items from an earlier opening go first, or each command would be listed twice.
    RemoveAllItems();
    if (m_service) {
        // This has to run before the lists are set up, because SetupCommandLists shows whatever is
        // left in m_unregisteredCommands.
        RemoveRegisteredTypesFromAvailableCommands();
        SetupCommandLists();
    }
    ApplyConnectionStatusLabelUpdate();
    DebugMenuPage::OnPageOpened();
}

void CommandServiceDebugPage::Init() {
    if (m_service) ShowOutcome(m_service->Init(), *m_initButton);
}

void CommandServiceDebugPage::StopListening() {
    if (m_service) ShowOutcome(m_service->StopListening(), *m_stopListeningButton);
}

// Init and StopListening don't wait for this task, so the page stays usable while the request
// runs. The button's colour tells whether the request succeeded; the label is read from the
// service afterwards, as either request can change the connection.
engine::Task<> CommandServiceDebugPage::ShowOutcome(engine::Task<bool> request, engine::Image& button) {
    const bool isGood = co_await request;
    button.SetColour(debug::OutcomeColour(isGood));
    ApplyConnectionStatusLabelUpdate();
}

void CommandServiceDebugPage::RemoveRegisteredTypesFromAvailableCommands() {
    for (const auto& [key, command] : m_service->Commands().GetRegisteredCommands()) {
        const IWebsocketCommand& registered = *command;
        // Compares the type_info objects with ==, as their addresses aren't guaranteed to be equal
        // for the same type.
        std::erase_if(m_unregisteredCommands, [&](const engine::TypeEntry* entry) { return *entry->type == typeid(registered); });
    }
}

void CommandServiceDebugPage::RemoveAllItems() {
    for (const auto& list : {m_registeredCommandListView, m_unregisteredCommandListView}) {
        for (engine::SceneObject* item : list->Children()) item->Destroy();
    }
}

void CommandServiceDebugPage::SetupCommandLists() {
    engine::Stage& stage = Object().GetStage();
    for (auto& [key, command] : m_service->Commands().GetRegisteredCommands()) {
        stage.Create(*m_registeredItemTemplate, m_registeredCommandListView.Get())
            .Find<RegisteredCommandItem>()
            ->Setup(key, std::move(command));
    }
    for (const engine::TypeEntry* command : m_unregisteredCommands) {
        stage.Create(*m_unregisteredItemTemplate, m_unregisteredCommandListView.Get()).Find<engine::Label>()->SetText(command->shortName);
    }
}

void CommandServiceDebugPage::ApplyConnectionStatusLabelUpdate() {
    const bool isConnected = m_service && m_service->IsInitialised();
    // Both texts other than "Connected" get the colour of a failure, since isConnected is false
    // without a service too.
    m_connectedStatusText->SetText(isConnected ? "Connected" : m_service ? "Disconnected" : "This game has no command service");
    m_connectedStatusText->SetColour(debug::OutcomeColour(isConnected));
}

}  // namespace remote_testing
