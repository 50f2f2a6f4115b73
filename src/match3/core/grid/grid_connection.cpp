#include "match3/core/grid/grid_connection.h"

#include "match3/core/grid/grid_location.h"

namespace match3 {

Maybe<IEntitySupport> RedirectedGridConnection::SupportRedirect() { return m_redirector; }

// The entrance cell now leads to m_out in the entrance direction, so pieces leaving that way reach
// the exit cell.
bool TunnelRedirector::TryApplyToGrid(IGrid&) {
    m_in.Destination()->SetConnection(m_in.Direction(), m_out);
    return true;
}

}  // namespace match3
