#include "kernel/SketchSolver.h"

#include <Eigen/SparseCholesky>

#include <algorithm>
#include <cmath>
#include <map>
#include <numeric>

// Each round takes the equations for straight ones, J dx = -f, and makes the smallest step that solves them:
//
//     dx = D J' (J' J'^T + shift)^-1 (-f)    with J' = J D
//
// D says how willingly each unknown changes. Every row of J has length 1, so that f is about the distance in mm by
// which something must move. Equations that follow from others make J' J'^T singular, which the shift mends; it grows
// when a step makes things worse, and the step turns into a short one downhill.
namespace sketch {

namespace {

using Vector = Eigen::VectorXd;
using Matrix = Eigen::SparseMatrix<double>;

constexpr double c_accuracy = 1e-9; // of the sketch's size
constexpr double c_goal = 1e-3 * c_accuracy, c_roughGoal = 1e-5;
constexpr double c_leastShift = 1e-11, c_greatestShift = 1e6;

double getSize(const Problem& problem)
{
    double size = 1;
    for (const double value : problem.unknowns)
        size = std::max(size, std::abs(value));
    return size;
}

struct Linear
{
    Matrix rows;   // J'
    Vector scales; // that make the rows of J as long as 1
    Vector errors;
};

Vector getErrors(const Problem& problem)
{
    Vector errors(problem.equations.size());
    for (std::size_t i = 0; i < problem.equations.size(); ++i)
        errors[i] = getError(problem.equations[i], problem.unknowns);
    return errors;
}

Eigen::Map<const Vector> getEase(const Problem& problem)
{
    return {problem.ease.data(), Eigen::Index(problem.ease.size())};
}

Linear linearize(const Problem& problem, const Vector& allowed)
{
    Linear result{Matrix(problem.equations.size(), problem.unknowns.size()), Vector(problem.equations.size()), {}};
    std::vector<Eigen::Triplet<double>> triplets;
    Gradient gradient;
    for (std::size_t i = 0; i < problem.equations.size(); ++i) {
        gradient.clear();
        getError(problem.equations[i], problem.unknowns, &gradient);
        double square = 0;
        for (const auto& [unknown, slope] : gradient)
            square += slope * slope;
        result.scales[i] = square > 0 ? 1 / std::sqrt(square) : 1;
        for (const auto& [unknown, slope] : gradient)
            triplets.emplace_back(i, unknown, slope * result.scales[i] * problem.ease[unknown]);
    }
    result.rows.setFromTriplets(triplets.begin(), triplets.end());
    result.errors = (getErrors(problem) - allowed).cwiseProduct(result.scales);
    return result;
}

void add(std::vector<double>& unknowns, const Vector& step)
{
    for (std::size_t i = 0; i < unknowns.size(); ++i)
        unknowns[i] += step[i];
}

bool hasRadii(const Problem& problem)
{
    return std::all_of(problem.radii.begin(), problem.radii.end(), [&](int i) { return problem.unknowns[i] > 0; });
}

double getGreatest(const Vector& errors)
{
    return errors.size() > 0 ? errors.cwiseAbs().maxCoeff() : 0;
}

// Leaves the errors that are allowed.
bool solve(Problem& problem, const Vector& allowed, double goal = c_goal)
{
    const double size = getSize(problem);
    double shift = c_leastShift, lastNorm = 0;
    int idleRounds = 0; // which hardly brought anything: the equations contradict each other
    for (int round = 0; round < 300 && idleRounds < 5; ++round) {
        const Linear linear = linearize(problem, allowed);
        const double greatest = getGreatest(linear.errors);
        if (greatest <= goal * size)
            return true;
        const double norm = linear.errors.norm();
        idleRounds = norm > 0.999 * lastNorm && round > 0 ? idleRounds + 1 : 0;
        lastNorm = norm;

        const Matrix product = linear.rows * linear.rows.transpose();
        Eigen::SimplicialLDLT<Matrix> factors;
        factors.analyzePattern(product);
        const std::vector<double> before = problem.unknowns;
        bool isBetter = false;
        while (!isBetter && shift <= c_greatestShift) {
            factors.setShift(shift);
            factors.factorize(product);
            const Vector step = getEase(problem).cwiseProduct(linear.rows.transpose() * factors.solve(-linear.errors));
            if (factors.info() == Eigen::Success && step.allFinite()) {
                add(problem.unknowns, step);
                const Vector errors = (getErrors(problem) - allowed).cwiseProduct(linear.scales);
                isBetter = hasRadii(problem) && errors.squaredNorm() < linear.errors.squaredNorm();
            }
            if (!isBetter) {
                problem.unknowns = before;
                shift *= 100;
            }
        }
        if (!isBetter) // no step helps: solved as far as numbers go, or never
            return greatest <= c_accuracy * size;
        shift = std::max(shift / 1000, c_leastShift);
    }
    return getGreatest(linearize(problem, allowed).errors) <= c_accuracy * size;
}

// With springs from every corner to those next to it, the stiffer the nearer they are. How far each gives way is an
// unknown of its own.
Problem addSprings(Problem problem)
{
    const auto getWay = [&](int from, int to) { return problem.unknowns[to] - problem.unknowns[from]; };
    std::map<std::pair<int, int>, double> springs;
    double farthest = 0;
    for (const int corner : problem.corners) {
        std::vector<std::pair<double, int>> others;
        for (const int other : problem.corners)
            if (other != corner)
                others.emplace_back(std::hypot(getWay(corner, other), getWay(corner + 1, other + 1)), other);
        const std::size_t count = std::min<std::size_t>(others.size(), 3);
        std::partial_sort(others.begin(), others.begin() + count, others.end());
        for (std::size_t i = 0; i < count; ++i)
            springs[std::minmax(corner, others[i].second)] = others[i].first;
        farthest = std::max(farthest, others.empty() ? 0 : std::max_element(others.begin(), others.end())->first);
    }
    for (const auto& [corners, length] : springs)
        for (const int axis : {0, 1}) {
            const int from = corners.first + axis, to = corners.second + axis, stretch = int(problem.unknowns.size());
            problem.equations.push_back(SumEquation{{}, {{to, 1}, {from, -1}, {stretch, -1}}, getWay(from, to)});
            problem.unknowns.push_back(0);
            problem.ease.push_back(std::pow(std::max(0.01, length / farthest), 2));
        }
    return problem;
}

struct Steps
{
    int count;
    bool haveSprings = false;
};

// Each step takes an equal part of the errors away, so that the sketch keeps its form, and makes up for what the one
// before left.
bool solveInSteps(Problem& problem, const Steps& steps)
{
    const Vector errors = getErrors(problem);
    if (getGreatest(errors) <= c_goal * getSize(problem))
        return true;
    const std::vector<double> start = problem.unknowns;
    for (int left = steps.count - 1; left >= 0; --left) {
        Problem step = steps.haveSprings ? addSprings(problem) : problem;
        Vector allowed = Vector::Zero(step.equations.size());
        allowed.head(errors.size()) = errors * (double(left) / steps.count);
        if (!solve(step, allowed, left > 0 ? c_roughGoal : c_goal)) {
            problem.unknowns = start;
            return false;
        }
        std::copy_n(step.unknowns.begin(), start.size(), problem.unknowns.begin());
    }
    return true;
}

// From one solution to the next: a step towards the place along what the equations leave free, and back to where they
// hold.
void pullPoint(Problem& problem, int point, double x, double y)
{
    const std::vector<double>& ease = problem.ease;
    const double size = std::max({getSize(problem), std::abs(x), std::abs(y)});
    const Vector none = Vector::Zero(problem.equations.size());
    const auto getDistance = [&] { return std::hypot(x - problem.unknowns[point], y - problem.unknowns[point + 1]); };
    double reach = 1; // of the way to go in one step
    for (int round = 0; round < 100 && reach > 1e-4 && getDistance() > c_accuracy * size; ++round) {
        const std::vector<double> before = problem.unknowns;
        const double distance = getDistance();
        Vector wish = Vector::Zero(problem.unknowns.size());
        if (ease[point] > 0)
            wish[point] = (x - before[point]) * reach / ease[point];
        if (ease[point + 1] > 0)
            wish[point + 1] = (y - before[point + 1]) * reach / ease[point + 1];

        const Linear linear = linearize(problem, none);
        Eigen::SimplicialLDLT<Matrix> factors;
        factors.setShift(c_leastShift);
        factors.compute(linear.rows * linear.rows.transpose());
        const Vector step =
            getEase(problem).cwiseProduct(wish - linear.rows.transpose() * factors.solve(linear.rows * wish));
        if (step.allFinite())
            add(problem.unknowns, step);
        const bool isNearer = hasRadii(problem) && solve(problem, none) && getDistance() < distance;
        if (!isNearer) {
            problem.unknowns = before;
            reach /= 4;
        } else if (std::hypot(problem.unknowns[point] - before[point],
                              problem.unknowns[point + 1] - before[point + 1]) < c_accuracy * size) {
            break;
        } else {
            reach = std::min(1., reach * 2);
        }
    }
}

} // namespace

// Springs keep what is thin thin. What they hold back too much is solved without them.
bool solve(Problem& problem)
{
    return solveInSteps(problem, {.count = 16, .haveSprings = true}) || solveInSteps(problem, {.count = 1}) ||
           solveInSteps(problem, {.count = 16});
}

// The others move willingly, the point itself does not, so that the way back hardly takes it along.
bool movePoint(Problem& problem, int point, double x, double y)
{
    if (!solveInSteps(problem, {.count = 1}) && !solveInSteps(problem, {.count = 16}))
        return false;
    Problem pulled = problem;
    for (const int unknown : {point, point + 1})
        pulled.ease[unknown] = std::min(pulled.ease[unknown], c_holdsBack);
    pullPoint(pulled, point, x, y);
    problem.unknowns = std::move(pulled.unknowns);
    return true;
}

ReducedEquation reduce(const Equation& equation, std::span<const ReducedEquation> before,
                       const std::vector<double>& unknowns)
{
    Gradient gradient;
    getError(equation, unknowns, &gradient);
    std::vector<double> row(unknowns.size());
    for (const auto& [unknown, slope] : gradient)
        row[unknown] += slope;
    const double length = std::sqrt(std::inner_product(row.begin(), row.end(), row.begin(), 0.));
    for (const auto& [known, slopes] : before)
        if (const double factor = known < 0 ? 0 : row[known]; factor != 0) {
            for (const auto& [unknown, slope] : slopes)
                row[unknown] -= factor * slope;
            row[known] = 0;
        }
    const auto pivot =
        std::max_element(row.begin(), row.end(), [](double a, double b) { return std::abs(a) < std::abs(b); });
    if (pivot == row.end() || std::abs(*pivot) <= 1e-7 * length)
        return {};
    ReducedEquation rest{int(pivot - row.begin()), {}};
    for (std::size_t i = 0; i < row.size(); ++i)
        if (std::abs(row[i]) > 1e-14 * std::abs(*pivot))
            rest.slopes.emplace_back(int(i), row[i] / *pivot);
    return rest;
}

} // namespace sketch
