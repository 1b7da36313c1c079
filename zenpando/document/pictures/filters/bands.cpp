#include "zenpando/document/pictures/filters/bands.h"

#include <QThread>

#include <algorithm>
#include <memory>
#include <vector>

namespace
{

class KFilterApplyThread : public QThread
{
public:
    explicit KFilterApplyThread(std::function<void()> work)
        : m_work(std::move(work))
    {
    }

private:
    void run() override { m_work(); }

    std::function<void()> m_work;
};

} // namespace

void forEachBand(int top, int height, int threads, const std::function<void(int first, int end)>& work)
{
    const int count = std::min(height, threads);
    if (count <= 1)
        return work(top, top + height);
    const int rows = height / count;
    std::vector<std::unique_ptr<KFilterApplyThread>> bands;
    for (int i = 0; i < count; ++i) {
        const int first = top + i * rows;
        const int end = i == count - 1 ? top + height : first + rows;
        bands.push_back(std::make_unique<KFilterApplyThread>([&work, first, end] { work(first, end); }));
        bands.back()->start();
    }
    for (const auto& band : bands)
        band->wait();
}
