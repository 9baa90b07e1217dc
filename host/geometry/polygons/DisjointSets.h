// Disjoint sets (union-find), such as faces connected by edges, or triangles that share points.
#pragma once

#include <numeric>
#include <vector>

class DisjointSets {
public:
    explicit DisjointSets(std::size_t count) : parents_(count) { std::iota(parents_.begin(), parents_.end(), 0); }

    // Returns the member that represents the whole group.
    int find(int member) {
        while (parents_[member] != member) member = parents_[member] = parents_[parents_[member]];
        return member;
    }
    // Joins the groups of a and b. The representative of b's group then represents both.
    void join(int a, int b) { parents_[find(a)] = find(b); }

private:
    std::vector<int> parents_;
};
