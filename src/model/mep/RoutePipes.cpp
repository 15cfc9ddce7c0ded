// A pipe runs from one item on a route to the next. When items have come, gone or changed places, the pipes are dealt
// out anew. Most items still follow each other as they did: these are the posts, and so are the ends of the route. All
// gaps from one post to the next get a pipe if one lies there: one that runs from post to post, or did lie between them
// before the change.
#include "model/mep/RoutePipes.h"

#include "model/mep/FlowSegment.h"
#include "model/mep/MepRoute.h"
#include "model/mep/RouteBasedShape.h"
#include "model/mep/RouteContents.h"
#include "model/mep/RouteEnds.h"
#include "model/mep/RoutePlaces.h"
#include "model/storage/ITransaction.h"

#include <map>
#include <set>

namespace aec {

namespace {

using RouteSeats = std::vector<RouteSeat>;

struct Post
{
    std::size_t before; // its places in both rows of seats
    std::size_t now;
};

// By item. The start stands for what is none.
std::map<std::uint32_t, std::size_t> getPlaces(const RouteSeats& seats)
{
    std::map<std::uint32_t, std::size_t> places;
    for (const RouteSeat& seat : seats)
        places.emplace(seat.itemId, places.size());
    return places;
}

// The longest row of items that stand in one order before and now, and the ends.
std::vector<Post> findPosts(const RouteSeats& before, const RouteSeats& now)
{
    struct Row
    {
        Post last;
        std::size_t rest; // the row without it
    };
    const auto places = getPlaces(before);
    std::vector<Row> rows{{{0, 0}, 0}};
    // Of the rows of each length, the one whose last item stood first. The shortest has only the start of the route,
    // before which nothing stands.
    std::vector<std::size_t> best{0};
    for (std::size_t i = 1; i + 1 < now.size(); ++i)
        if (const auto place = places.find(now[i].itemId); place != places.end()) {
            const auto longer = std::ranges::lower_bound(best, place->second, {},
                                                         [&](std::size_t row) { return rows[row].last.before; });
            rows.push_back({{place->second, i}, longer[-1]});
            *(longer == best.end() ? best.insert(longer, 0) : longer) = rows.size() - 1;
        }
    std::vector<Post> posts{{before.size() - 1, now.size() - 1}};
    for (std::size_t row = best.back(); row > 0; row = rows[row].rest)
        posts.push_back(rows[row].last);
    posts.push_back({0, 0});
    std::ranges::reverse(posts);
    return posts;
}

using Pipes = std::set<std::pair<std::size_t, std::uint32_t>>; // in their order on the route

// Those that belong behind each post.
std::vector<Pipes> findPipes(std::uint32_t routeId, const CItemIdSet& pipeIds, const std::vector<Post>& posts,
                             const RouteSeats& seatsBefore, const RouteSeats& seats, const ITransaction& transaction)
{
    const auto placesBefore = getPlaces(seatsBefore);
    std::map<std::uint32_t, std::size_t> postOf; // by item
    for (const Post& post : posts)
        postOf.emplace(seats[post.now].itemId, postOf.size());
    std::vector<Pipes> pipes(posts.size());
    for (const std::uint32_t id : pipeIds) {
        const auto& pipe = *shapeCast<CFlowSegment>(transaction.get(id));
        const auto start = postOf.find(pipe.getStartItemId()), end = postOf.find(pipe.getEndItemId());
        if (start != postOf.end() && end != postOf.end()) {
            const std::size_t last = pipe.hasEndItem() ? end->second : posts.size() - 1;
            for (std::size_t post = start->second; post < last; ++post)
                pipes[post].emplace(posts[post].before, id);
            continue;
        }
        const auto* before = shapeCast<CFlowSegment>(transaction.getBaseObject(id));
        if (!before || !before->getCarrierIds().has(routeId))
            continue;
        if (const auto place = placesBefore.find(before->getStartItemId()); place != placesBefore.end()) {
            const auto next = std::ranges::upper_bound(posts, place->second, {}, &Post::before);
            pipes[std::size_t(next - posts.begin()) - 1].emplace(place->second, id);
        }
    }
    // Where two touched that have parted, the pipes beside them lead on.
    const std::vector<Pipes> own = pipes;
    for (std::size_t i = 0; i + 1 < posts.size(); ++i)
        if (own[i].empty() && seatsBefore[posts[i + 1].before].first - seatsBefore[posts[i].before].last <= c_leastPipe)
            pipes[i] = i > 0 && !own[i - 1].empty() ? own[i - 1] : own[i + 1];
    return pipes;
}

} // namespace

std::vector<RouteSeat> getRouteSeats(std::uint32_t routeId, const CRouteContents& contents,
                                     const CItemIdSet& phantomIds)
{
    const IObjectProvider& provider = contents.getProvider();
    const CMepRoute* route = findRoute(provider, routeId);
    if (!route)
        return {};
    const MbContour3D& path = *route->getPath();
    std::vector<RouteSeat> seats;
    for (const RouteStop& stop : getRouteStops(routeId, contents, {.includedPhantoms = phantomIds})) {
        const auto* shape = shapeCast<CRouteBasedShape>(provider.get(stop.itemId));
        const auto stretch = shape ? getRouteStretch(*shape, path) : std::nullopt;
        const double middle = stretch ? 0 : path.CalculateLength(path.GetTMin(), stop.t);
        seats.push_back({stop.itemId, stretch ? stretch->first : middle, stretch ? stretch->last : middle});
    }
    return seats;
}

void fitPipes(std::uint32_t routeId, const RouteSeats& seatsBefore, const RouteSeats& seats, const CItemIdSet& pipeIds,
              ITransaction& transaction)
{
    if (seats.empty() || seatsBefore.empty())
        return;
    CItemIdSet loose;
    for (const std::uint32_t id : pipeIds)
        if (!transaction.isPhantom(id))
            loose.insert(id);
    if (loose.empty())
        loose = pipeIds;
    const std::vector<Post> posts = findPosts(seatsBefore, seats);
    const std::vector<Pipes> pipes = findPipes(routeId, loose, posts, seatsBefore, seats, transaction);
    std::map<std::pair<std::uint32_t, std::uint32_t>, std::uint32_t> runs; // by the items at their ends
    for (const std::uint32_t id : loose) {
        const auto& pipe = *shapeCast<CFlowSegment>(transaction.get(id));
        runs.emplace(std::pair(pipe.getStartItemId(), pipe.getEndItemId()), id);
    }

    struct Gap
    {
        std::uint32_t start, end;
        const Pipes& pipes;
    };
    std::vector<Gap> empty;
    for (std::size_t i = 1, post = 0; i < seats.size(); ++i) {
        if (posts[post + 1].now < i)
            ++post;
        if (seats[i].first - seats[i - 1].last <= c_leastPipe)
            continue;
        if (const auto pipe = runs.find({seats[i - 1].itemId, seats[i].itemId}); pipe != runs.end())
            loose.erase(pipe->second);
        else if (!pipes[post].empty())
            empty.push_back({seats[i - 1].itemId, seats[i].itemId, pipes[post]});
    }
    for (const Gap& gap : empty) {
        const auto free = std::ranges::find_if(gap.pipes, [&](const auto& pipe) { return loose.has(pipe.second); });
        const std::uint32_t id = free != gap.pipes.end()
                                     ? free->second
                                     : transaction.create(transaction.get(gap.pipes.begin()->second)->cloneData());
        shapeCast<CFlowSegment>(transaction.getForModify(id))->setRoutedPosition(routeId, gap.start, gap.end);
        loose.erase(id);
    }
    for (const std::uint32_t id : loose)
        transaction.remove(id);
}

} // namespace aec
