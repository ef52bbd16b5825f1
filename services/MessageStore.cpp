#include "services/MessageStore.h"

#include "core/File.h"
#include "core/Xml.h"

namespace
{
constexpr int kVersion = 1;

CString GetPath(int date) { return Format("MsgRec\\MSGREC%08d.xml", date); }

void Write(const ServerMessage& message, CXmlNode element)
{
    element.SetAttribute("IDType", static_cast<int>(message.targetKind));
    element.SetAttribute("ID", message.target);
    element.SetAttribute("AppID", message.application);
    element.AppendChild("Source").SetText(message.source);
    element.AppendChild("SeqNo").SetText(std::to_string(message.sequence));
    element.AppendChild("Title").SetText(message.title);
    element.AppendChild("Content").SetText(message.text);
    element.AppendChild("Link").SetText(message.address);
    element.AppendChild("Time").SetText(std::to_string(message.time.GetTime()));
}

ServerMessage Read(const CXmlNode& element)
{
    const auto read = [&element](const char* name) { return Trim(element.SelectSingleNode(name).GetText()); };
    return {.application = element.GetAttribute("AppID"),
            .targetKind = static_cast<ServerMessage::Target>(element.GetInt("IDType")),
            .target = element.GetAttribute("ID"),
            .text = read("Content"),
            .time = CTime(ToInt64(read("Time"))),
            .source = read("Source"),
            .sequence = ToInt(read("SeqNo")),
            .title = read("Title"),
            .address = read("Link")};
}
} // namespace

void KeepMessage(const ServerMessage& message)
{
    const CString path = GetPath(message.time.GetDate());
    CXmlNode root = LoadXmlFile(path, kVersion);
    if (!root) root = MakeXml("MsgRec");
    Write(message, root.AppendChild("Msg"));
    SaveXmlFile(path, root, kVersion);
}

std::vector<ServerMessage> LoadMsgRecords()
{
    std::vector<ServerMessage> messages;
    for (const FileInfo& file : ListFiles("MsgRec\\MSGREC*.xml"))
        for (const CXmlNode& element : LoadXmlFile("MsgRec\\" + file.name, kVersion).GetChildren("Msg"))
            messages.push_back(Read(element));
    return messages;
}
