#include "kernel/LinkedPoints.h"

#include <Eigen/QR>

#include <algorithm>
#include <map>
#include <numeric>

// From the given points on, each point is reached by a link from one that is reached already, by one that slides freely
// only where no other leads on. Its move is that of its start plus what slides on the way. Each link that is left over
// closes a ring, or joins two given points, and is an equation:
//
//     move(to) - move(from) = change + slide * along
//
// It needn't hold quite for a link that slides freely, the piece of a route: that turns a little instead.
//
// Its unknowns are only the slides. Those that one equation alone decides are put into the others. Free ones that count
// in one equation only are decided last, and the others have to care only for what these can't do. What is left is
// solved apart where equations share no slide, so that a large network costs no more than its knots.
namespace linked {

namespace {

constexpr double c_accuracy = 1e-6; // mm
constexpr std::size_t c_none = std::size_t(-1);

// A list of slides that ends where others began: ways share their beginnings.
struct Step
{
    std::size_t link;
    double sense;
    std::size_t next;
};

struct Reached
{
    bool isReached = false;
    MbVector3D base;            // without slides
    std::size_t steps = c_none; // the slides on the way
};

struct Equation
{
    std::map<std::size_t, MbVector3D> slides; // the links, and how their slides count
    MbVector3D value;
    double tolerance; // in mm
};

Slide getSlide(const Link& link)
{
    return link.along.Length2() > 0 ? link.slide : Slide::Never;
}

bool canSlide(const Link& link)
{
    return getSlide(link) != Slide::Never;
}

Eigen::Vector3d toEigen(const MbVector3D& vector)
{
    return {vector.x, vector.y, vector.z};
}

// The shortest of all vectors that come nearest to solving factors * x = values.
Eigen::MatrixXd solveLeast(const Eigen::MatrixXd& factors, const Eigen::MatrixXd& values)
{
    if (factors.cols() == 0)
        return Eigen::MatrixXd::Zero(0, values.cols());
    Eigen::CompleteOrthogonalDecomposition<Eigen::MatrixXd> solver;
    solver.setThreshold(1e-8);
    return solver.compute(factors).solve(values);
}

// Those that are nearly parallel get one direction: no slides shall make up for how little they differ.
std::vector<Link> alignDirections(std::vector<Link> links)
{
    std::vector<MbVector3D> known;
    for (Link& link : links) {
        if (!canSlide(link))
            continue;
        const auto like = std::ranges::find_if(
            known, [&](const MbVector3D& direction) { return link.along.Colinear(direction, c_parallel); });
        if (like == known.end())
            known.push_back(link.along);
        else
            link.along = link.along.TangentComponent(*like);
    }
    return links;
}

class CLinkage
{
public:
    CLinkage(const std::vector<std::optional<MbVector3D>>& given, const std::vector<Link>& links)
        : m_links(alignDirections(links)), m_points(given.size()), m_linksOf(given.size()), m_slides(links.size())
    {
        for (const auto& move : given)
            m_turn = std::max(m_turn, move ? move->Length() * c_parallel : 0);
        for (std::size_t i = 0; i < links.size(); ++i) {
            m_linksOf[links[i].from].push_back(i);
            m_linksOf[links[i].to].push_back(i);
        }
        std::vector<bool> isUsed(links.size());
        for (std::size_t i = 0; i < given.size(); ++i)
            if (given[i])
                start(i, *given[i]);
        spread(isUsed);
        for (std::size_t i = 0; i < given.size(); ++i)
            if (!m_points[i].isReached) {
                start(i, {});
                spread(isUsed);
            }
        for (std::size_t i = 0; i < links.size(); ++i)
            if (!isUsed[i])
                m_equations.push_back(makeEquation(i));
    }

    std::optional<std::vector<MbVector3D>> solve()
    {
        if (!decideSlides())
            return std::nullopt;
        const std::vector<LastSlides> last = takeLastSlides();
        for (const std::vector<const Equation*>& group : groupEquations())
            if (!solve(group))
                return std::nullopt;
        for (const LastSlides& slides : last)
            decide(slides);
        std::vector<MbVector3D> moves;
        for (const Reached& point : m_points) {
            moves.push_back(point.base);
            for (std::size_t i = point.steps; i != c_none; i = m_steps[i].next)
                if (const double slide = m_slides[m_steps[i].link] * m_steps[i].sense; slide != 0)
                    moves.back() += m_links[m_steps[i].link].along * slide;
        }
        return moves;
    }

private:
    struct Way
    {
        std::size_t link, from, to;
    };

    void start(std::size_t point, const MbVector3D& move)
    {
        m_points[point] = {true, move};
        leave(point);
    }

    void leave(std::size_t point)
    {
        for (const std::size_t i : m_linksOf[point]) {
            const Way way{i, point, m_links[i].from == point ? m_links[i].to : m_links[i].from};
            m_ways.emplace(getSlide(m_links[i]), way);
        }
    }

    void spread(std::vector<bool>& isUsed)
    {
        while (!m_ways.empty()) {
            const Way way = m_ways.begin()->second;
            m_ways.erase(m_ways.begin());
            if (m_points[way.to].isReached)
                continue;
            const Link& link = m_links[way.link];
            const double sense = link.to == way.to ? 1 : -1;
            Reached next = m_points[way.from];
            next.base += link.change * sense;
            if (canSlide(link)) {
                m_steps.push_back({way.link, sense, next.steps});
                next.steps = m_steps.size() - 1;
            }
            m_points[way.to] = next;
            isUsed[way.link] = true;
            leave(way.to);
        }
    }

    Equation makeEquation(std::size_t index) const
    {
        const Link& link = m_links[index];
        const Reached &from = m_points[link.from], &to = m_points[link.to];
        Equation equation{{}, link.change + from.base - to.base, getSlide(link) == Slide::Freely ? m_turn : c_accuracy};
        const auto add = [&](std::size_t steps, double sense) {
            for (std::size_t i = steps; i != c_none; i = m_steps[i].next)
                equation.slides[m_steps[i].link] += m_links[m_steps[i].link].along * (m_steps[i].sense * sense);
        };
        if (from.steps != to.steps) {
            add(to.steps, 1);
            add(from.steps, -1);
        }
        if (canSlide(link))
            equation.slides[index] -= link.along;
        std::erase_if(equation.slides, [](const auto& slide) { return slide.second.Length2() == 0; });
        return equation;
    }

    // False when an equation can't hold.
    bool decideSlides()
    {
        std::vector<std::vector<Equation*>> equationsOf(m_links.size());
        std::vector<Equation*> next;
        for (Equation& equation : m_equations) {
            next.push_back(&equation);
            for (const auto& [link, factor] : equation.slides)
                equationsOf[link].push_back(&equation);
        }
        while (!next.empty()) {
            Equation& equation = *next.back();
            next.pop_back();
            const std::size_t count = equation.slides.size();
            if (count == 0 || count > 3)
                continue;
            Eigen::Matrix3Xd factors(3, count);
            for (Eigen::Index column = 0; const auto& [link, factor] : equation.slides)
                factors.col(column++) = toEigen(factor);
            Eigen::ColPivHouseholderQR<Eigen::Matrix3Xd> solver;
            solver.setThreshold(1e-3);
            if (std::size_t(solver.compute(factors).rank()) < count)
                continue;
            const Eigen::VectorXd slides = solver.solve(toEigen(equation.value));
            if (!((factors * slides - toEigen(equation.value)).norm() <= equation.tolerance))
                return false;
            for (Eigen::Index column = 0; const auto& [link, factor] : std::exchange(equation.slides, {})) {
                setSlide(link, slides[column++]);
                for (Equation* other : equationsOf[link])
                    if (const auto own = other->slides.find(link); own != other->slides.end()) {
                        other->value -= own->second * m_slides[link];
                        other->slides.erase(own);
                        next.push_back(other);
                    }
            }
            equation.value = {};
        }
        return true;
    }

    void setSlide(std::size_t link, double slide)
    {
        m_slides[link] = std::abs(slide) > c_accuracy / 1000 ? slide : 0; // the rest is rounding
    }

    // Free slides that count in one equation only.
    struct LastSlides
    {
        Equation equation; // without them
        std::vector<std::size_t> links;
        Eigen::Matrix3Xd factors;
    };

    // Leaves of each equation what the others have to do.
    std::vector<LastSlides> takeLastSlides()
    {
        std::vector<int> uses(m_links.size());
        for (const Equation& equation : m_equations)
            for (const auto& [link, factor] : equation.slides)
                ++uses[link];
        std::vector<LastSlides> result;
        for (Equation& equation : m_equations) {
            LastSlides last;
            std::vector<MbVector3D> factors;
            std::erase_if(equation.slides, [&](const auto& slide) {
                if (m_links[slide.first].slide != Slide::Freely || uses[slide.first] > 1)
                    return false;
                last.links.push_back(slide.first);
                factors.push_back(slide.second);
                return true;
            });
            if (last.links.empty())
                continue;
            last.equation = equation;
            last.factors.resize(3, Eigen::Index(factors.size()));
            for (Eigen::Index column = 0; const MbVector3D& factor : factors)
                last.factors.col(column++) = toEigen(factor);
            const auto leave = [&](MbVector3D& vector) {
                const Eigen::Vector3d whole = toEigen(vector),
                                      rest = whole - last.factors * solveLeast(last.factors, whole);
                vector = rest.norm() < 1e-9 ? MbVector3D() : MbVector3D(rest.x(), rest.y(), rest.z());
            };
            leave(equation.value);
            for (auto& [link, factor] : equation.slides)
                leave(factor);
            std::erase_if(equation.slides, [](const auto& slide) { return slide.second.Length2() == 0; });
            result.push_back(std::move(last));
        }
        return result;
    }

    void decide(const LastSlides& last)
    {
        Eigen::Vector3d value = toEigen(last.equation.value);
        for (const auto& [link, factor] : last.equation.slides)
            value -= toEigen(factor) * m_slides[link];
        const Eigen::MatrixXd slides = solveLeast(last.factors, value);
        for (std::size_t i = 0; i < last.links.size(); ++i)
            setSlide(last.links[i], slides(Eigen::Index(i), 0));
    }

    // Those that hang together by their slides.
    std::vector<std::vector<const Equation*>> groupEquations() const
    {
        std::vector<std::size_t> leaders(m_links.size());
        std::iota(leaders.begin(), leaders.end(), std::size_t(0));
        const auto find = [&](std::size_t i) {
            while (leaders[i] != i)
                i = leaders[i] = leaders[leaders[i]];
            return i;
        };
        for (const Equation& equation : m_equations)
            for (const auto& [link, factor] : equation.slides)
                leaders[find(link)] = find(equation.slides.begin()->first);
        std::map<std::size_t, std::vector<const Equation*>> groups;
        for (const Equation& equation : m_equations)
            groups[equation.slides.empty() ? c_none : find(equation.slides.begin()->first)].push_back(&equation);
        std::vector<std::vector<const Equation*>> result;
        for (auto& [leader, group] : groups)
            result.push_back(std::move(group));
        return result;
    }

    bool solve(const std::vector<const Equation*>& equations)
    {
        const auto isMet = [](const Equation* equation) { return equation->value.IsZero(c_accuracy / 100); };
        if (std::ranges::all_of(equations, isMet))
            return true; // nothing has to slide
        std::vector<std::size_t> columns;
        for (const Equation* equation : equations)
            for (const auto& [link, factor] : equation->slides)
                columns.push_back(link);
        std::ranges::sort(columns, {}, [&](std::size_t i) { return std::pair(m_links[i].slide != Slide::Freely, i); });
        columns.erase(std::unique(columns.begin(), columns.end()), columns.end());
        const auto isFree = [&](std::size_t i) { return m_links[i].slide == Slide::Freely; };
        const Eigen::Index freeCount = std::ranges::count_if(columns, isFree);

        Eigen::MatrixXd factors = Eigen::MatrixXd::Zero(Eigen::Index(3 * equations.size()), columns.size());
        Eigen::VectorXd values(factors.rows());
        for (Eigen::Index row = 0; const Equation* equation : equations) {
            for (std::size_t i = 0; i < columns.size(); ++i)
                if (const auto slide = equation->slides.find(columns[i]); slide != equation->slides.end())
                    factors.block<3, 1>(row, i) = toEigen(slide->second);
            values.segment<3>(row) = toEigen(equation->value);
            row += 3;
        }

        // What the free slides can't do is left for the others.
        const Eigen::MatrixXd free = factors.leftCols(freeCount),
                              others = factors.rightCols(factors.cols() - freeCount);
        const auto leave = [&](const Eigen::MatrixXd& m) -> Eigen::MatrixXd {
            const Eigen::MatrixXd rest = m - free * solveLeast(free, m);
            return (rest.array().abs() < 1e-9).select(0, rest);
        };
        Eigen::VectorXd slides(factors.cols());
        slides.tail(others.cols()) = solveLeast(leave(others), leave(values));
        slides.head(freeCount) = solveLeast(free, values - others * slides.tail(others.cols()));
        const Eigen::VectorXd rest = factors * slides - values;
        for (Eigen::Index row = 0; const Equation* equation : equations) {
            if (!(rest.segment<3>(row).norm() <= equation->tolerance))
                return false;
            row += 3;
        }
        for (std::size_t i = 0; i < columns.size(); ++i)
            setSlide(columns[i], slides[Eigen::Index(i)]);
        return true;
    }

    const std::vector<Link> m_links;
    double m_turn = c_accuracy; // how far the end of a piece may go aside, in mm
    std::vector<Reached> m_points;
    std::vector<std::vector<std::size_t>> m_linksOf;
    std::vector<double> m_slides; // of each link
    std::vector<Step> m_steps;
    std::multimap<Slide, Way> m_ways;
    std::vector<Equation> m_equations;
};

} // namespace

std::optional<std::vector<MbVector3D>> followMoves(const std::vector<std::optional<MbVector3D>>& given,
                                                   const std::vector<Link>& links)
{
    return CLinkage(given, links).solve();
}

} // namespace linked
