/*
 * Elements and weights sit in two parallel vectors, tied by index, so whatever changes one has to
 * change the other in the same place. A draw picks a number below the total weight and walks the
 * running sum until it passes that number. The codec at the end rejects data whose two lists
 * differ in length.
 */
#pragma once

#include "engine/assets/fields.h"
#include "engine/math/random.h"

#include <numeric>
#include <stdexcept>

inline namespace QuillLib {

/// Elements drawn at random in proportion to their weights. Authored as `{"m_data": [...], "m_weights": [...]}`.
template <class T>
class WeightedPool {
public:
    const std::vector<T>& Data() const { return m_data; }
    const std::vector<int>& Weights() const { return m_weights; }
    int Count() const { return static_cast<int>(m_data.size()); }
    // The 0.0 start makes this a sum of doubles, so the adding itself cannot overflow an int.
    int TotalWeight() const { return Math::TruncateToInt(std::accumulate(m_weights.begin(), m_weights.end(), 0.0)); }

    void Add(T obj, int weight) {
        m_data.push_back(std::move(obj));
        m_weights.push_back(weight);
    }

    /// Removes the last equal element.
    bool Remove(const T& obj) {
        for (int i = Count() - 1; i >= 0; --i) {
            if (m_data[i] == obj) {
                m_data.erase(m_data.begin() + i);
                // The same index goes from both lists; otherwise every later element would take
                // its neighbour's weight.
                m_weights.erase(m_weights.begin() + i);
                return true;
            }
        }
        return false;
    }

    void Clear() {
        m_data.clear();
        m_weights.clear();
    }

    /// A lone element is returned without a draw. When nothing has weight, the result is `T`'s zero value.
    T PickRandom() const {
        if (m_data.empty())
            throw std::out_of_range("Weighted pool is empty");
        // This also returns a lone element whose weight is 0.
        if (Count() == 1)
            return m_data.front();
        const int drawn = Random::Range(0, TotalWeight());
        std::int64_t sum = 0;
        for (int i = 0; i < Count(); ++i) {
            sum += m_weights[i];
            // With weights 1 and 3 the draw is 0 to 3: 0 picks the first element, 1 to 3 the
            // second. The comparison is strict, so an element of weight 0 is not picked here: it
            // does not raise the sum.
            if (sum > drawn)
                return m_data[i];
        }
        if constexpr (std::is_same_v<T, Color>)
            return Color::Clear();
        else
            return T{};
    }

    void Describe(Fields& fields) {
        fields.Optional("m_weights", m_weights);
        fields.Optional("m_data", m_data);
    }

private:
    std::vector<int> m_weights;
    std::vector<T> m_data;
};

} // namespace QuillLib

template <class T>
struct Codec<WeightedPool<T>> : RecordCodec<WeightedPool<T>> {
    static void Read(WeightedPool<T>& pool, const Reader& reader) {
        RecordCodec<WeightedPool<T>>::Read(pool, reader);
        // Checked only after the record is read, as each list is optional and one may be absent.
        // Drawing indexes the weights by the element count and relies on equal lengths.
        if (pool.Data().size() != pool.Weights().size())
            reader.Fail("expected one weight for each element");
    }
};
