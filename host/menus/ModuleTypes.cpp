#include "menus/ModuleTypes.h"

#include "core/Resource.h"
#include "core/Xml.h"
#include "resources/data/Files.h"

ModuleTypes LoadModuleTypes(std::string_view xml)
{
    ModuleTypes types;
    for (const CXmlNode& type : ReadXml(xml).SelectSingleNode("//Module").GetChildren()) {
        const std::optional<CString> name = type.FindAttribute("Name");
        const std::optional<CString> valid = type.FindAttribute("Valid");
        if (CompareNoCase(type.GetName(), "Type") == 0 && name && valid) types[*name] = ToInt(*valid) == 1;
    }
    return types;
}

bool IsModuleTypeValid(const CString& name)
{
    static const ModuleTypes types = [] {
        const FileResource* const table = FindResource(file::Modules);
        return table ? LoadModuleTypes(table->content) : ModuleTypes();
    }();
    const auto found = types.find(name);
    return found != types.end() && found->second;
}
