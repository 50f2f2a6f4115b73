#pragma once

#include "content/content_service.h"
#include "foundation/service_manager.h"
#include "framework/services/service.h"

namespace bootstrap {

// The content system as one of the game's services. It is there before the first scene, which comes out of it.
class GameContentService : public content::BaseContentService, public framework::IService, public foundation::IService {
public:
    using BaseContentService::BaseContentService;
    void HandleUpdate(float) override {}
};

}  // namespace bootstrap
