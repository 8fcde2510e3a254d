// The last lines of the log, to read on the device itself: by kind, by a word, and each one in full.
#pragma once

#include <array>
#include <functional>
#include <vector>

#include "game/debug/Console.h"

namespace engine {
enum class Key;
class InputField;
class Label;
class ScrollView;
}  // namespace engine

namespace Taplo {
class Button;
}

namespace DeBugUlm {

using engine::Ref;

class LogViewer : public engine::Component {
public:
    void Open(std::function<void()> onClosed);

    void Created() override;
    void LateUpdate() override;

private:
    enum Kind { Errors, Warnings, Messages, Count };
    static Kind KindOf(const Taplo::ConsoleLine& line);

    // There are as many rows as fit into the list: one that scrolls out at one end comes back at the other.
    struct Row {
        Ref<engine::SceneObject> object;
        std::shared_ptr<const Taplo::ConsoleLine> line;
    };

    void Filter();
    void PlaceRows();
    void AddRow(engine::SceneObject& object);
    static void Fill(Row& row, const std::shared_ptr<const Taplo::ConsoleLine>& line);
    void OnKindBtn(int kind);
    void OnRowBtn(std::size_t row);
    void OnBackBtn();
    void OnCloseBtn();
    bool OnKey(engine::Key key);

    std::function<void()> _onClosed;
    Taplo::Console::Lines _shown;  // those that the player wants to see
    int _heard = -1;               // by the console, when they were looked through last
    std::array<bool, Count> _isHidden{};

    Ref<Taplo::Button> _closeBtn, _backBtn;
    std::array<Ref<Taplo::Button>, Count> _kindBtns;
    std::array<Ref<engine::Label>, Count> _kindTxts;
    Ref<engine::InputField> _searchInput;
    Ref<engine::ScrollView> _list;
    Ref<engine::RectLayout> _rows;
    Ref<engine::SceneObject> _row, _emptyTxt, _line;  // the first row, and the page of a single line
    std::vector<Row> _pool;
    Ref<engine::Label> _timeTxt, _textTxt;
};

}  // namespace DeBugUlm
