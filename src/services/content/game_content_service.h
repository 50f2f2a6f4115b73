#pragma once

#include "kit/content/content_service.h"
#include "kit/foundation/service_manager.h"
#include "kit/framework/services/service.h"

namespace content {

// The content system as one of the game's services. It is there before the first scene, which comes out of it.
class GameContentService : public BaseContentService, public framework::IService, public foundation::IService {
public:
    using BaseContentService::BaseContentService;
};

}  // namespace content
