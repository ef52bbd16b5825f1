/*
 * Wraps pugixml in node handles that each share ownership of their whole document, so a tree lives
 * as long as any handle to it. Bytes are decoded to UTF-8 by their declared encoding and then
 * parsed; writing prints UTF-8 and converts it at the end. An empty handle can be read like any
 * other and yields empty results, which is also how a failed parse or search is told. Loading and
 * saving compare the Version of the root with that of the caller.
 */
#include "core/Xml.h"

#include "core/CodePage.h"
#include "core/Damage.h"
#include "core/File.h"
#include "core/Log.h"

#include <algorithm>
#include <pugixml.hpp>

namespace
{
// A blank text is kept where it is all that an element holds, as in <a> </a>; indentation between
// elements is dropped.
constexpr unsigned kParseOptions = pugi::parse_default | pugi::parse_ws_pcdata_single;

class TextCollector : public pugi::xml_tree_walker
{
public:
    CString text;

private:
    bool for_each(pugi::xml_node& node) override
    {
        if (node.type() == pugi::node_pcdata || node.type() == pugi::node_cdata) text += node.value();
        // False would end the walk; so the texts of all descendants are joined in document order.
        return true;
    }
};

class TextWriter : public pugi::xml_writer
{
public:
    CString text;

private:
    void write(const void* data, std::size_t size) override { text.append(static_cast<const char*>(data), size); }
};

// The value of encoding="..." in the declaration, which is ASCII in every code page in use.
CString GetDeclaredEncoding(std::string_view bytes)
{
    // Checked first, because a declaration in UTF-16 would not match the ASCII searches below.
    if (bytes.starts_with("\xFF\xFE") || bytes.starts_with("\xFE\xFF")) return "utf-16";
    if (!bytes.starts_with("<?xml")) return "utf-8";
    std::string_view declaration = bytes.substr(0, bytes.find("?>"));
    const auto name = declaration.find("encoding");
    if (name == std::string_view::npos) return "utf-8";
    declaration.remove_prefix(name);
    const auto first = declaration.find_first_of("\"'");
    if (first == std::string_view::npos) return "utf-8";
    // The closing quote must be of the same kind as the opening one: encoding='gb2312' gives
    // gb2312. Without one, the rest of the declaration is taken.
    const auto last = declaration.find(declaration[first], first + 1);
    return CString(declaration.substr(first + 1, last - first - 1));
}
} // namespace

// Converts between a handle's bare pointer and pugixml's node. A null node gives an empty handle,
// which holds no share in the document.
struct XmlAccess {
    static CXmlNode Wrap(std::shared_ptr<void> document, pugi::xml_node node)
    {
        CXmlNode result;
        if (node) {
            result.document_ = std::move(document);
            result.node_ = node.internal_object();
        }
        return result;
    }
    static CXmlNode Wrap(const CXmlNode& sibling, pugi::xml_node node) { return Wrap(sibling.document_, node); }
    static pugi::xml_node Get(const CXmlNode& node)
    {
        return pugi::xml_node(static_cast<pugi::xml_node_struct*>(node.node_));
    }
};

namespace
{
pugi::xml_node Get(const CXmlNode& node) { return XmlAccess::Get(node); }

// Names are so short that a call of strcmp takes longer.
bool IsSame(std::string_view known, const char* name)
{
    // A shorter name ends in a zero that differs from the known letter, so nothing is read beyond
    // it. A longer one, "idx" for "id", fails at the end.
    for (const char letter : known) {
        if (letter != *name++) return false;
    }
    return !*name;
}

CString Print(const CXmlNode& node, unsigned format)
{
    TextWriter writer;
    // No declaration here: WriteXml puts its own in front, which names the final encoding.
    Get(node).print(writer, "  ", format | pugi::format_no_declaration, pugi::encoding_utf8);
    return std::move(writer.text);
}
} // namespace

CString CXmlNode::GetName() const { return Get(*this).name(); }

CString CXmlNode::GetText() const
{
    TextCollector collector;
    Get(*this).traverse(collector);
    return std::move(collector.text);
}

// Sets the first text directly in the element, or adds one; child elements and their texts stay,
// and GetText still includes them.
void CXmlNode::SetText(const CString& text) { Get(*this).text().set(text.c_str()); }

// Tells an attribute that is missing from one that is empty.
std::optional<CString> CXmlNode::FindAttribute(const CString& name) const
{
    const auto attribute = Get(*this).attribute(name.c_str());
    return attribute ? std::optional<CString>(attribute.value()) : std::nullopt;
}

CString CXmlNode::GetAttribute(const CString& name, const CString& missing) const
{
    return Get(*this).attribute(name.c_str()).as_string(missing.c_str());
}

int CXmlNode::GetInt(const CString& name, int missing) const
{
    const auto value = FindAttribute(name);
    // `missing` stands in only for an absent attribute; one without digits gives 0.
    return value ? ToInt(*value) : missing;
}

void CXmlNode::SetAttribute(const CString& name, const CString& value)
{
    auto attribute = Get(*this).attribute(name.c_str());
    if (!attribute) attribute = Get(*this).append_attribute(name.c_str());
    attribute.set_value(value.c_str());
}

void CXmlNode::SetAttribute(const CString& name, int value) { SetAttribute(name, std::to_string(value)); }

std::vector<std::pair<CString, CString>> CXmlNode::GetAttributes() const
{
    std::vector<std::pair<CString, CString>> attributes;
    for (const auto& attribute : Get(*this).attributes())
        attributes.emplace_back(attribute.name(), attribute.value());
    return attributes;
}

CXmlNode CXmlNode::GetParent() const
{
    const auto parent = Get(*this).parent();
    // The parent of the root is the document itself, which is no element, so the root has none.
    return parent.type() == pugi::node_element ? XmlAccess::Wrap(*this, parent) : CXmlNode();
}

std::vector<CXmlNode> CXmlNode::GetChildren(const CString& name) const
{
    std::vector<CXmlNode> children;
    for (const auto& child : Get(*this).children()) {
        // Texts and comments are passed over; an empty name takes every child element.
        if (child.type() == pugi::node_element && (name.empty() || name == child.name()))
            children.push_back(XmlAccess::Wrap(*this, child));
    }
    return children;
}

CXmlNode CXmlNode::AppendChild(const CString& name)
{
    return XmlAccess::Wrap(*this, Get(*this).append_child(name.c_str()));
}

CXmlNode CXmlNode::AppendCopy(const CXmlNode& node)
{
    // The copy takes in all that is below the node and belongs to this document; the source stays
    // where it was.
    return XmlAccess::Wrap(*this, Get(*this).append_copy(Get(node)));
}

void CXmlNode::Remove()
{
    auto node = Get(*this);
    // The node and all below it are freed within the document. Other handles to them must not be
    // used afterwards, although they still hold the document.
    node.parent().remove_child(node);
    *this = {};
}

CXmlNode CXmlNode::SelectSingleNode(const CString& path) const
{
    const auto nodes = SelectNodes(path);
    return nodes.empty() ? CXmlNode() : nodes.front();
}

std::vector<CXmlNode> CXmlNode::SelectNodes(const CString& path) const
{
    std::vector<CXmlNode> nodes;
    // A malformed path throws, and ends like one that finds nothing.
    try {
        auto found = Get(*this).select_nodes(path.c_str());
        // pugixml does not promise any order; sorting gives document order, on which
        // SelectSingleNode relies for its first node.
        found.sort();
        for (const auto& node : found)
            nodes.push_back(XmlAccess::Wrap(*this, node.node()));
    } catch (const pugi::xpath_exception&) {
    }
    return nodes;
}

CString CXmlNode::ToText() const { return Print(*this, pugi::format_raw); }

// Made for rows of like elements: while names and order stay the same, only the values are renewed
// and the lookup by name is skipped. `values` needs room for one pointer per wanted name. The
// pointers lead into the document, so they hold only while it lives and the attributes are
// unchanged.
void CXmlAttributeReader::Read(const CXmlNode& element, std::span<const char*> values)
{
    if (!ReadAlike(element)) {
        attributes_.clear();
        for (const auto& attribute : Get(element).attributes())
            attributes_.push_back({attribute.name(), attribute.value()});
        // Its pointers lead into attributes_, so they are taken only once that list is filled;
        // growing it could move the entries.
        wanted_.clear();
        for (const std::string_view name : names_)
            wanted_.push_back(&FindAttribute(name));
    }
    std::ranges::transform(wanted_, values.begin(), &Attribute::value);
}

// False when the element has other attributes than the last one, or another order.
bool CXmlAttributeReader::ReadAlike(const CXmlNode& element)
{
    auto attribute = Get(element).first_attribute();
    for (Attribute& known : attributes_) {
        if (!IsSame(known.name, attribute.name())) return false;
        // Values are overwritten even if a later name differs; Read then builds the whole list
        // anew.
        known.value = attribute.value();
        attribute = attribute.next_attribute();
    }
    // After "id" and "name", an element with a third attribute fails here, as one is left over.
    // The sizes differ before the first lookup, so an element without attributes can't pass then.
    return !attribute && wanted_.size() == names_.size();
}

const CXmlAttributeReader::Attribute& CXmlAttributeReader::FindAttribute(std::string_view name) const
{
    // Static, because wanted_ keeps pointers to it.
    static const Attribute kMissing;
    const auto found = std::ranges::find(attributes_, name, &Attribute::name);
    return found != attributes_.end() ? *found : kMissing;
}

CXmlNode MakeXml(const CString& rootName)
{
    const auto document = std::make_shared<pugi::xml_document>();
    return XmlAccess::Wrap(document, document->append_child(rootName.c_str()));
}

CXmlNode ParseXml(std::string_view text)
{
    const auto document = std::make_shared<pugi::xml_document>();
    // The text is UTF-8 by now, whatever its declaration says, so the encoding is fixed here.
    if (!document->load_buffer(text.data(), text.size(), kParseOptions, pugi::encoding_utf8)) return {};
    const auto root = document->document_element();
    // pugixml accepts several elements at the top; such a text is refused here.
    for (auto next = root.next_sibling(); next; next = next.next_sibling()) {
        if (next.type() == pugi::node_element) return {};
    }
    return XmlAccess::Wrap(document, root);
}

CString DecodeXml(std::string_view bytes) { return FromCodePage(bytes, GetDeclaredEncoding(bytes)); }

CXmlNode ReadXml(std::string_view bytes) { return ParseXml(DecodeXml(bytes)); }

CString WriteXml(const CXmlNode& root, const CString& encoding)
{
    const CString text =
        Format("<?xml version=\"1.0\" encoding=\"%s\"?>\n", encoding) + Print(root, pugi::format_indent);
    return ToCodePage(text, encoding, Missing::XmlReference);
}

CXmlNode LoadXmlFile(const CString& path, int version)
{
    CString contents;
    // A file that can't be read is not treated as damaged; only one that was read and not parsed
    // is.
    if (!ReadFile(path, contents)) return {};
    const CXmlNode root = ReadXml(contents);
    if (!root) KeepDamaged(path);
    else if (root.GetInt("Version") > version)
        LogLine(Format("\"%s\" is of a newer version; what this one knows of it is used.", path));
    return root;
}

bool SaveXmlFile(const CString& path, CXmlNode root, int version)
{
    CString contents;
    // The newer file is put aside before ReplaceFile takes its place.
    if (ReadFile(path, contents) && ReadXml(contents).GetInt("Version") > version)
        LogLine(Format("\"%s\" of a newer version was kept as \"%s\".", path, KeepAside(path)));
    // `root` is a copy of the handle, not of the tree: the caller's document gets this Version
    // too.
    root.SetAttribute("Version", version);
    return ReplaceFile(path, WriteXml(root));
}

CString QuoteForPath(const CString& text)
{
    // XPath 1.0 has no escape for quotes inside a literal, so a text with an apostrophe is joined
    // from pieces: it's becomes concat('it',"'",'s').
    if (text.find('\'') == CString::npos) return "'" + text + "'";
    return "concat('" + Replace(text, "'", "',\"'\",'") + "')";
}
