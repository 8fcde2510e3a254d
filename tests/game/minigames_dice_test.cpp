// Guards that the layouts of the dice game have all that its pages will need.
#include "game/minigames/dice/DicePages.h"
#include "tests/game/PageStage.h"

namespace Taplo {

class DiceTest : public PageStage {
protected:
    template <class Page>
    void ExpectElements(const std::string& path) {
        TakePage(path);
        EXPECT_NO_THROW(Open<Page>(path)->BindCom()) << path;
    }
};

TEST_F(DiceTest, ThePagesFindTheirElements) {
    ExpectElements<UIDice>("NiuDan/UIDice");
    ExpectElements<UIDiceBuy>("NiuDan/UIDiceBuy");
    ExpectElements<UIBuyTickets>("NiuDan/UIBuyTickets");
}

}  // namespace Taplo
