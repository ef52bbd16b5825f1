#include "protocol/Result.h"

#include "core/CodePage.h"

namespace
{
CString WriteFields(const std::vector<CString>& fields)
{
    CString text;
    for (std::size_t i = 0; i < fields.size(); ++i)
        text += Format(" F%d='", i) + XmlEscape(fields[i]) + "' ";
    return text;
}
} // namespace

void DUDResult::Fail(int code, Side side, std::string_view errorCode, std::string_view description)
{
    code_ = code;
    side_ = side;
    errorCode_ = errorCode;
    description_ = description;
}

void DUDResult::SetRequest(int group, int subCommand, std::vector<CString> parameters)
{
    Fail(FollowUp, Side::Server);
    followUp_ = {std::to_string(group), std::to_string(subCommand)};
    followUp_.insert(followUp_.end(), parameters.begin(), parameters.end());
}

void DUDResult::Reset() { *this = DUDResult(items_); }

void DUDResult::SetSummary(const std::vector<CString>& fields)
{
    summary_ = "\t\t<Summary  " + WriteFields(fields) + " />\r\n";
}

void DUDResult::AddRecord(const std::vector<CString>& fields) { rows_.push_back(fields); }

void DUDResult::AddOrderBlock(CString id, CString market) { blocks_.push_back({std::move(id), std::move(market), {}}); }

void DUDResult::AddBlockRow(std::vector<CString> fields) { blocks_.back().rows.push_back(std::move(fields)); }

DUDObject::Outcome DUDResult::GetOutcome() const
{
    if (code_ == FollowUp) return DUDObject::AskAgain;
    return code_ == Good ? DUDObject::Done : DUDObject::Failed;
}

CString DUDResult::Finish()
{
    if (items_) {
        items_->code = code_;
        items_->errorCode = errorCode_;
        items_->description = description_;
        items_->serverTime = serverTime_;
        items_->clientError = side_ == Side::Client;
    }
    return ToCodePage(code_ == FollowUp ? WriteFollowUp() : Write(), "big5", Missing::XmlReference);
}

CString DUDResult::WriteFollowUp() const
{
    CString text =
        Format("<Request Cmd='%s' SubCmd= '%s'>\r\n\t<ParametersArray Count='1'>\r\n", followUp_[0], followUp_[1]);
    text += Format("\t\t<Parameters Count='%d'>\r\n", followUp_.size() - 2);
    for (std::size_t i = 2; i < followUp_.size(); ++i)
        text += Format("\t\t\t<P%d>%s</P%d>\r\n", i - 2, XmlEscape(followUp_[i]), i - 2);
    return text + "\t\t</Parameters>\r\n\t</ParametersArray>\r\n</Request>\r\n";
}

CString DUDResult::Write() const
{
    CString text = Format("<?xml version='1.0' encoding='big5' ?>\r\n<Result Code='%d'>\r\n", code_);
    if (code_ != Good) {
        text += Format("\t<Error>\r\n\t\t<ErrCode>%s</ErrCode>\r\n\t\t<Desc>%s</Desc>\r\n",
                       XmlEscape(errorCode_),
                       XmlEscape(description_));
        text += Format("\t\t<ClientError>%d</ClientError>\r\n\t</Error>\r\n", side_ == Side::Client);
    }
    return text + "\t<Data>\r\n" + WriteData() + "\t</Data>\r\n</Result>";
}

CString DUDResult::WriteData() const
{
    CString text = "\t\t<ServerTime>" + XmlEscape(serverTime_) + "</ServerTime>\r\n" + info_ + summary_ + records_;
    if (records_.empty() && !rows_.empty()) {
        text += "\t\t<Records>\r\n";
        for (const auto& row : rows_)
            text += "\t\t\t<Record  " + WriteFields(row) + " />\r\n";
        text += "\t\t</Records>\r\n";
    }
    if (blocks_.empty()) return text;
    text += "<OrderBlocks>\r\n";
    for (const OrderBlock& block : blocks_) {
        if (block.rows.empty()) continue;
        text += "<OrderBlock id='" + XmlEscape(block.id) + "' mk='" + XmlEscape(block.market) + "'>\r\n";
        for (const auto& row : block.rows)
            text += "<Record " + WriteFields(row) + " />\r\n";
        text += "</OrderBlock>\r\n";
    }
    return text + "</OrderBlocks>\r\n";
}
