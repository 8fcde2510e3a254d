#include "engine/scene/TemplateText.h"

#include <algorithm>

#include "engine/scene/ElementPlacement.h"

namespace engine {

namespace {

using Element = Template::Element;
using ComponentLine = Template::ComponentLine;

struct Line {
    int number;
    int indent;
    std::string_view text;
};

// Takes the words of one line from its front to its end.
class Words {
public:
    Words(const Line& line, const std::string& file) : _line(line), _file(file), _rest(line.text) {}

    [[noreturn]] void Fail(const std::string& what) const { throw FileMistake(_file, _line.number, what); }

    bool IsAtEnd() {
        _rest.remove_prefix(std::min(_rest.size(), _rest.find_first_not_of(' ')));
        return _rest.empty();
    }
    bool Skip(std::string_view word) {
        if (IsAtEnd() || _rest.substr(0, _rest.find(' ')) != word) return false;
        _rest.remove_prefix(word.size());
        return true;
    }

    // Up to the next space or one of the `ends`; anything between double quotes.
    std::string Word(std::string_view ends = " ") {
        if (!_rest.starts_with('"')) {
            std::string word(_rest.substr(0, _rest.find_first_of(ends)));
            _rest.remove_prefix(word.size());
            return word;
        }
        std::string word;
        for (std::size_t i = 1; i < _rest.size(); ++i) {
            char letter = _rest[i];
            if (letter == '"') {
                _rest.remove_prefix(i + 1);
                if (!_rest.empty() && _rest[0] != ' ') Fail("a space is missing after \"" + word + "\"");
                return word;
            }
            if (letter == '\\' && i + 1 < _rest.size()) {
                letter = _rest[++i];
                if (letter == 'n') letter = '\n';
            }
            word += letter;
        }
        Fail("the closing quote is missing");
    }

    std::vector<Attribute> Attributes() {
        std::vector<Attribute> all;
        while (!IsAtEnd()) {
            Attribute next;
            next.file = _file;
            next.line = _line.number;
            next.key = Word(" =");
            if (next.key.empty()) Fail("a name is missing before '" + std::string(_rest) + "'");
            if (_rest.starts_with('=')) {
                _rest.remove_prefix(1);
                next.hasValue = true;
                next.value = Word();
            }
            if (std::ranges::find(all, next.key, &Attribute::key) != all.end()) next.Fail("stands twice in this line");
            all.push_back(std::move(next));
        }
        return all;
    }

private:
    const Line& _line;
    const std::string& _file;
    std::string_view _rest;
};

class Reader {
public:
    static constexpr std::size_t kDeepest = 200;  // each level takes a part of the stack

    Reader(std::string_view text, const std::string& file) : _file(file) {
        if (text.starts_with("\xEF\xBB\xBF")) text.remove_prefix(3);
        for (int number = 1; !text.empty(); ++number) {
            std::string_view line = text.substr(0, text.find('\n'));
            text.remove_prefix(std::min(text.size(), line.size() + 1));
            line = line.substr(0, line.find_last_not_of(" \t\r") + 1);
            const auto indent = line.find_first_not_of(' ');
            if (indent == std::string_view::npos || line[indent] == '#') continue;
            if (line[indent] == '\t') Fail(number, "lines are moved in with spaces, not with tabs");
            if (indent > kDeepest) Fail(number, "moved in by more than " + std::to_string(kDeepest) + " spaces");
            _lines.push_back({number, int(indent), line.substr(indent)});
        }
    }

    Element Read() {
        if (_lines.empty()) Fail(1, "the file has no element");
        if (_lines[0].indent > 0 || IsComponent(_lines[0])) Fail(_lines[0].number, "the first element must stand at the margin");
        Element root = ReadElement();
        if (_next < _lines.size())
            Fail(_lines[_next].number,
                 "a file has one outermost element, '" + root.name + "'; move this line in to stand below it");
        return root;
    }

private:
    [[noreturn]] void Fail(int line, const std::string& what) const { throw FileMistake(_file, line, what); }
    static bool IsComponent(const Line& line) { return line.text.starts_with('+'); }

    Element ReadElement() {
        const Line& line = _lines[_next++];
        Words words(line, _file);
        Element element;
        element.line = line.number;
        element.name = words.Word();
        if (element.name.empty() || element.name.find_first_of("/:=") != std::string::npos)
            words.Fail("'" + element.name +
                       "' cannot be a name; a line starts with the element's name, and ' : ' has spaces around it");
        if (words.Skip(":")) {
            if (words.IsAtEnd()) words.Fail("the template's name is missing after ':'");
            element.base = words.Word();
        }
        element.placement = words.Attributes();

        int indent = -1;
        while (_next < _lines.size() && _lines[_next].indent > line.indent) {
            const Line& inner = _lines[_next];
            if (indent < 0) indent = inner.indent;
            if (inner.indent != indent)
                Fail(inner.number, "moved in by " + std::to_string(inner.indent) + " spaces; what stands below '" + element.name +
                                       "' is moved in by " + std::to_string(indent));
            if (IsComponent(inner))
                element.components.push_back(ReadComponent(element));
            else
                element.children.push_back(ReadElement());
        }
        return element;
    }

    ComponentLine ReadComponent(const Element& element) {
        const Line& line = _lines[_next++];
        Words words(line, _file);
        if (!words.Skip("+") || words.IsAtEnd()) words.Fail("a component's line is '+ Type key=value'");
        ComponentLine component;
        component.line = line.number;
        component.type = words.Word();
        component.attributes = words.Attributes();
        if (std::ranges::find(element.components, component.type, &ComponentLine::type) != element.components.end())
            words.Fail("'" + element.name + "' has a " + component.type + " already");
        if (_next < _lines.size() && _lines[_next].indent > line.indent)
            Fail(_lines[_next].number, "nothing can stand below the component " + component.type);
        return component;
    }

    const std::string& _file;
    std::vector<Line> _lines;
    std::size_t _next = 0;
};

void Change(std::vector<Attribute>& attributes, std::vector<Attribute>& by) {
    for (auto& change : by) {
        const auto old = std::ranges::find(attributes, change.key, &Attribute::key);
        if (old == attributes.end())
            attributes.push_back(std::move(change));
        else
            *old = std::move(change);
    }
}

// Builds in what an element and those below it include.
class Merger {
public:
    Merger(const std::string& file, const Template::Finder& find) : _file(file), _find(find) {}

    void Include(Element& element) {
        if (element.base.empty()) {
            for (auto& child : element.children) Include(child);
            return;
        }
        Element made = Find(element)->Root();
        made.base = element.base;
        Change(made, element);
        element = std::move(made);
    }

private:
    std::shared_ptr<const Template> Find(const Element& element) {
        std::string problem = "there is no template '" + element.base + "'";
        try {
            if (auto found = _find ? _find(element.base) : nullptr) return found;
        } catch (const FileMistake&) {
            throw;
        } catch (const std::exception& error) {
            problem = error.what();
        }
        throw FileMistake(_file, element.line, problem);
    }

    void Change(Element& old, Element& by) {
        old.name = std::move(by.name);
        old.line = by.line;
        ForgetOldAnchor(old.placement, by.placement);
        engine::Change(old.placement, by.placement);
        for (auto& component : by.components) {
            const auto same = std::ranges::find(old.components, component.type, &ComponentLine::type);
            if (same == old.components.end())
                old.components.push_back(std::move(component));
            else
                engine::Change(same->attributes, component.attributes);
        }
        const auto count = old.children.size();
        for (auto& child : by.children) {
            const auto end = old.children.begin() + std::ptrdiff_t(count);
            const auto same = std::find_if(old.children.begin(), end, [&](auto& other) { return other.name == child.name; });
            if (same == end) {
                Include(child);
                old.children.push_back(std::move(child));
            } else if (!child.base.empty()) {
                throw FileMistake(_file, child.line,
                                  "'" + by.base + "' has an element '" + child.name + "' already; without ': " + child.base +
                                      "' this line changes it");
            } else {
                Change(*same, child);
            }
        }
    }

    const std::string& _file;
    const Template::Finder& _find;
};

}  // namespace

Element ReadElements(std::string_view text, const std::string& file, const Template::Finder& find) {
    Element root = Reader(text, file).Read();
    Merger(file, find).Include(root);
    return root;
}

void Mistakes::ThrowIfAny() const {
    if (_all.empty()) return;
    if (_all.size() == 1) throw _all.front();
    const FileMistake& first = _all.front();
    std::string text = std::string(first.what()).substr(first.file.size() + std::to_string(first.line).size() + 3);
    for (std::size_t i = 1; i < _all.size(); ++i) text += std::string("\n") + _all[i].what();
    throw FileMistake(first.file, first.line, text);
}

}  // namespace engine
