/*
 * Keeps server sort commands by their id, from Create, which only prepares one, through Start and
 * Stop to Close, which removes it. Stop leaves the command in the map, so its id stays valid.
 */
#include "quote/SortRequestMap.h"

CSortRequestMap::CSortRequestMap() = default;

CSortRequestMap::~CSortRequestMap()
{
    for (const auto& [id, request] : requests_)
        request->Stop();
}

int CSortRequestMap::Create(IRvCmdSink& sink, const CString& request)
{
    // An empty request never reaches the service, and both it and a missing service end in the
    // same 0.
    IRvCmdService* const service = request.empty() ? nullptr : RvGetCmdService();
    std::unique_ptr<IRvCommand> command = service ? service->CreateCommand(sink) : nullptr;
    if (!command) return 0;
    command->Prepare("FwSort", "Sort", {}, request);
    // The id is read before the command is moved into the map, as the pointer is null afterwards.
    const int id = command->GetID();
    requests_.insert_or_assign(id, std::move(command));
    return id;
}

IRvCommand* CSortRequestMap::Find(int id) const
{
    const auto request = requests_.find(id);
    return request == requests_.end() ? nullptr : request->second.get();
}

bool CSortRequestMap::Start(int id)
{
    IRvCommand* const request = Find(id);
    if (request) request->Start();
    return request != nullptr;
}

bool CSortRequestMap::Stop(int id)
{
    IRvCommand* const request = Find(id);
    if (request) request->Stop();
    return request != nullptr;
}

bool CSortRequestMap::Close(int id) { return requests_.erase(id) > 0; }

CString CSortRequestMap::GetResult(int id, int token) const
{
    IRvCommand* const request = Find(id);
    return request ? request->GetResult(token) : CString();
}
