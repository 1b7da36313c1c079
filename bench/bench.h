// Each file of this folder brings rows of "pando-bench [TOPIC]":
//
//     static const bench::Topic topic("tables", [] { bench::print("...", bench::compare(9, ours, theirs), 1.5); });
//
// The application object exists; a topic that needs windows or the service starts them itself.
#pragma once

#include <functional>
#include <vector>

namespace bench
{

struct Sides {
    double ours;
    double theirs;
};

double milliseconds(const std::function<void()>& work);
// Medians over the rounds; a round measures both sides right after each other.
Sides compare(int rounds, const std::function<double()>& ours, const std::function<double()>& theirs);
void print(const char* what, const Sides& sides, double goal, const char* unit = "ms");

struct Rows {
    const char* name;
    std::function<void()> measure;
};
std::vector<Rows>& allRows();

struct Topic {
    Topic(const char* name, std::function<void()> measure) { allRows().push_back({name, std::move(measure)}); }
};

} // namespace bench
