#include "Classes/common/PBase.h"
#include "Classes/game/scene/Scenes.h"

namespace {

class Homepage : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::Homepage; }
};

} // namespace

PBase* createHomepage(SceneEnterCommand*) { return engine::create<Homepage>(); }
