/*
 * Builds the title scene from centred pictures, each drawn over those added before it, and offers
 * it through a factory that ignores its command.
 */
#include "Classes/common/PBase.h"
#include "Classes/game/scene/Scenes.h"
#include "framework/QzSprite.h"

namespace {

// The title's pictures. Its buttons and all that lies behind them are still to come.
class Homepage : public PBase {
public:
    GameNumber getGameNumber() const override { return GameNumber::Homepage; }

    bool init()
    {
        if (!PBase::init()) return false;
        addPicture("initres/cg001_b.png", 0);
        addPicture("initres/cg002_b.png", 0);
        addPicture("game/ui/system/login/title.png", 486);
        return true;
    }

private:
    // A picture that can't be created is skipped. Only one raised above the centre shrinks to 0.8;
    // the two at 0 keep their size.
    void addPicture(const char* file, float above)
    {
        QzSprite* picture = QzSprite::create(file);
        if (!picture) return;
        picture->setPosition(m_winSize.width / 2, m_winSize.height / 2 + above);
        if (above > 0) picture->setScale(0.8f);
        addChild(picture);
    }
};

} // namespace

PBase* createHomepage(SceneEnterCommand*) { return engine::create<Homepage>(); }
