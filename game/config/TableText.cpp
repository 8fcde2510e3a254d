#include "game/config/TableText.h"

#include <algorithm>
#include <stdexcept>

#include <fmt/format.h>

#include "engine/scene/TemplateText.h"
#include "game/framework/util/Trimmed.h"

namespace Taplo {

namespace {

std::string_view TakeUntil(std::string_view& text, std::size_t end, std::size_t next) {
    const std::string_view taken = text.substr(0, end);
    text = end == std::string_view::npos ? std::string_view() : text.substr(next);
    return Trimmed(taken);
}

std::vector<std::string_view> ValuesOf(std::string_view line) {
    std::vector<std::string_view> values;
    while (!(line = Trimmed(line)).empty()) {
        const auto end = std::min(line.find("  "), line.find('\t'));
        values.push_back(TakeUntil(line, end, end));
    }
    return values;
}

// A column that is missing or unknown is so in every row: this ends the reading instead of being told for each.
[[noreturn]] void FailInHead(const TableLine& line, const std::string& what) {
    throw std::runtime_error(fmt::format("{}:{}: {}", line.values.front().file, line.headLine, what));
}

}  // namespace

TableLines ReadTableLines(std::string_view text, const std::string& file) {
    TableLines lines;
    std::vector<std::string_view> columns;
    engine::Mistakes mistakes;
    int headLine = 0;
    for (int number = 1; !text.empty(); ++number) {
        const auto end = text.find('\n');
        const auto line = TakeUntil(text, end, end + 1);
        if (line.empty() || line.front() == '#') continue;
        const auto values = ValuesOf(line);
        if (columns.empty()) {
            columns = values;
            headLine = number;
            continue;
        }
        mistakes.Try([&] {
            if (values.size() != columns.size())
                throw engine::FileMistake(
                    file, number,
                    fmt::format("{} values for {} columns; columns are two blanks apart, and - stands for an empty text",
                                values.size(), columns.size()));
            auto row = std::make_shared<TableLine>();
            row->headLine = headLine;
            for (std::size_t i = 0; i < values.size(); ++i)
                row->values.push_back(
                    {{std::string(columns[i]), std::string(values[i] == "-" ? "" : values[i]), true, file, number}});
            lines.push_back(std::move(row));
        });
    }
    mistakes.ThrowIfAny();
    return lines;
}

TableLine::Value& TableLine::At(std::string_view column) {
    const auto found = std::ranges::find(values, column, &Value::key);
    if (found == values.end()) FailInHead(*this, fmt::format("the column {} is missing", column));
    return *found;
}

std::string TableLine::PlaceOf(std::string_view column) const {
    const Value& first = values.front();
    return fmt::format("{}:{}: {}", first.file, first.line, column.empty() ? first.key : column);
}

void TableLine::FailIfNotTaken() const {
    for (auto& value : values)
        if (!value.isTaken) FailInHead(*this, "there is no column " + value.key);
}

}  // namespace Taplo
