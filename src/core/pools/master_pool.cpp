#include "core/pools/master_pool.h"

#include "engine/base/log.h"

#include <unordered_map>

namespace {

struct PoolObjectQueue {
    bool isCircularPool = false;
    bool enabledAsDefault = false;
    Ref<Object> parent;
    std::vector<Ref<Object>> queue; ///< Not a deque, which allocates as instances cycle through it.
};

std::unordered_map<Ref<Object>, PoolObjectQueue> s_objectQueues;
/// Every instance that a pool has made, and whether it is in a queue now.
std::unordered_map<Ref<Object>, bool> s_isQueued;

bool IsGone(const Ref<Object>& instance) {
    return !instance || instance->IsDestroyed();
}

PoolObjectQueue& PoolOf(const Ref<Object>& source) {
    const auto pool = s_objectQueues.find(source);
    if (pool == s_objectQueues.end())
        throw std::out_of_range("There is no pool of " + (source ? source->Name() : "an empty template"));
    return pool->second;
}

void AddNewObject(const Ref<Object>& source, PoolObjectQueue& pool) {
    const Ref<Object> instance = InstantiateInactive(source, pool.parent);
    // Marked first, so that an instance whose hooks return it is recognised.
    s_isQueued[instance] = true;
    instance->SetActive(source->IsActiveSelf());
    instance->SetActive(pool.enabledAsDefault);
    pool.queue.push_back(instance);
}

} // namespace

void MasterPool::RegisterObject(Subject obj, bool isCircular, int quantity, const Ref<Object>& parent,
                                bool enabledAsDefault) {
    if (!obj.object)
        throw std::invalid_argument("A pool needs a template");
    const auto [entry, added] = s_objectQueues.try_emplace(obj.object, isCircular, enabledAsDefault, parent);
    PoolObjectQueue& pool = entry->second; // Unlike the iterator, it survives pools that the instances register.
    for (int i = 0; added && i < quantity; ++i)
        AddNewObject(obj.object, pool);
}

bool MasterPool::HasPool(Subject obj) {
    return s_objectQueues.contains(obj.object);
}

Object& MasterPool::Take(Subject obj) {
    PoolObjectQueue& pool = PoolOf(obj.object);
    // An instance goes with whatever it was parented to. A circular pool keeps its size all the same.
    while (!pool.queue.empty() && IsGone(pool.queue.front())) {
        s_isQueued.erase(pool.queue.front());
        pool.queue.erase(pool.queue.begin());
        if (pool.isCircularPool)
            AddNewObject(obj.object, pool);
    }
    if (pool.queue.empty()) {
        if (pool.isCircularPool)
            throw std::out_of_range("The circular pool of " + obj.object->Name() + " is empty");
        AddNewObject(obj.object, pool);
    }
    const Ref<Object> instance = pool.queue.front();
    pool.queue.erase(pool.queue.begin());
    if (pool.isCircularPool)
        pool.queue.push_back(instance);
    else
        s_isQueued[instance] = false;
    return *instance;
}

void MasterPool::ReturnObject(Subject sourceObject, Subject objToReturn, bool disableObject) {
    const Ref<Object> instance = objToReturn.object;
    if (!s_isQueued.contains(instance))
        return Log::Warning(
            "Trying to return an object to master pool but the object doesn't seems to originate from it");
    if (!HasPool(sourceObject))
        return;
    if (disableObject)
        instance->SetActive(false);
    // Its disable hooks may have returned it, or destroyed the pool.
    if (HasPool(sourceObject) && !std::exchange(s_isQueued[instance], true))
        PoolOf(sourceObject.object).queue.push_back(instance);
}

std::vector<Ref<Object>> MasterPool::Queued(Subject obj) {
    std::vector<Ref<Object>> instances;
    std::ranges::remove_copy_if(PoolOf(obj.object).queue, std::back_inserter(instances), IsGone);
    return instances;
}

void MasterPool::DestroyPool(Subject sourceObject, bool removeInstanceOnly) {
    if (!HasPool(sourceObject))
        return;
    const std::vector<Ref<Object>> instances = std::exchange(PoolOf(sourceObject.object).queue, {});
    if (!removeInstanceOnly)
        s_objectQueues.erase(sourceObject.object);
    for (const Ref<Object>& instance : instances) {
        if (!IsGone(instance))
            instance->Destroy();
        s_isQueued.erase(instance);
    }
}

void MasterPool::Reset() {
    s_objectQueues.clear();
    s_isQueued.clear();
}
