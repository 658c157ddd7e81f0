#include "solid_volume.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <queue>
#include <span>

namespace {

constexpr std::size_t kMostCells = 200'000;

// A stretch of the border of a face, as a function of 0 to 1. Behind it lies what is between it and a line of
// constant u, in one column of the surface.
struct Border {
  struct Place {
    UvCoordinates uv, speed;
  };
  Place At(double s) const {
    if (use == nullptr)
      return {{std::lerp(from[0], to[0], s), std::lerp(from[1], to[1], s)},
              {to[0] - from[0], to[1] - from[1]}};
    Place place{{NAN, NAN}, {NAN, NAN}};
    use->curve->Eval2D(std::lerp(from[0], to[0], s), place.uv.data(), place.speed.data());
    for (std::size_t i = 0; i < 2; ++i) {
      place.uv[i] += use->turn[i];
      place.speed[i] *= to[0] - from[0];
    }
    return place;
  }

  double WidthAt(const UvCoordinates& uv) const { return std::clamp(uv[0], lowU, highU) - lineU; }

  const CKvSurface* surface;
  const EdgeUse* use;      // null for a straight line
  UvCoordinates from, to;  // of a curve, the parameters alone
  double lineU;            // at which the face or the column begins
  double lowU = -HUGE_VAL, highU = HUGE_VAL;
};

// The volume between an origin and what lies on the surface from a stretch of the border to its line. A
// border that runs back takes away what lies outside the face, so that all stretches together give the face's
// share of the solid. A cell is a piece of one: a part of the stretch, and of the way to that line.
class Cell {
  using Range = std::array<double, 2>;

public:
  Cell(const Border& border, const Coordinates& origin, Range along = {0, 1}, Range across = {0, 1})
      : border_(&border), origin_(&origin), along_(along), across_(across), rough_(Integrate(along, across)) {
    for (const auto& [first, second] : Quarters()) volume_ += Integrate(first, second);
  }

  double Volume() const { return volume_; }
  double Error() const { return std::abs(volume_ - rough_); }
  bool operator<(const Cell& other) const { return Error() < other.Error(); }

  std::vector<Cell> Split() const {
    std::vector<Cell> cells;
    for (const auto& [first, second] : Quarters()) cells.emplace_back(*border_, *origin_, first, second);
    return cells;
  }

private:
  std::array<std::pair<Range, Range>, 4> Quarters() const {
    const double a = (along_[0] + along_[1]) / 2, b = (across_[0] + across_[1]) / 2;
    const Range first{along_[0], a}, second{a, along_[1]}, low{across_[0], b}, high{b, across_[1]};
    return {{{first, low}, {first, high}, {second, low}, {second, high}}};
  }

  double Integrate(const Range& along, const Range& across) const {
    static constexpr std::array<std::array<double, 2>, 3> kGauss{
        {{0.1127016653792583, 5.0 / 18}, {0.5, 8.0 / 18}, {0.8872983346207417, 5.0 / 18}}};
    double sum = 0;
    for (const auto& [s, weight] : kGauss) {
      const auto [uv, speed] = border_->At(std::lerp(along[0], along[1], s));
      const double width = border_->WidthAt(uv);
      if (width == 0 || speed[1] == 0) continue;
      for (const auto& [r, share] : kGauss) {
        const double u = border_->lineU + width * std::lerp(across[0], across[1], r);
        sum += weight * share * width * speed[1] * Density(u, uv[1]);
      }
    }
    return sum * (along[1] - along[0]) * (across[1] - across[0]);
  }

  // The volume of the cone over a piece of the surface, for each unit of u and v.
  double Density(double u, double v) const {
    Coordinates p{}, a{}, b{};
    if (border_->surface->Eval(u, v, p.data(), a.data(), b.data()) != kEvalDone) return NAN;
    const auto [x, y, z] = std::array{p[0] - (*origin_)[0], p[1] - (*origin_)[1], p[2] - (*origin_)[2]};
    return (x * (a[1] * b[2] - a[2] * b[1]) + y * (a[2] * b[0] - a[0] * b[2]) +
            z * (a[0] * b[1] - a[1] * b[0])) /
           3;
  }

  const Border* border_;
  const Coordinates* origin_;
  Range along_, across_;
  double rough_, volume_ = 0;
};

// Where the spans of a surface end, in u and in v: there it may have a bend.
class SpanEnds {
public:
  explicit SpanEnds(const CKvSurface& surface) {
    double local = 0;
    const int lastU = surface.LocateSpanU(surface.GetUMax(), local);
    const int lastV = surface.LocateSpanV(surface.GetVMax(), local);
    for (int span = 2; span <= lastU; ++span) Add(0, surface.SpanToGlobalU(0, span));
    for (int span = 2; span <= lastV; ++span) Add(1, surface.SpanToGlobalV(0, span));
    const auto* swept = dynamic_cast<const CKvProfileSurface*>(&surface);
    if (const auto profile = swept != nullptr ? swept->GetProfileCurve() : nullptr) {
      for (const double end : Breaks(*profile, surface.GetUMin(), surface.GetUMax())) Add(0, end);
    }
  }

  // Those above the first value, up to the second.
  std::span<const double> Between(std::size_t direction, double low, double high) const {
    const auto first = std::ranges::upper_bound(ends_[direction], low);
    const auto last = std::ranges::upper_bound(ends_[direction], high);
    return first < last ? std::span(first, last) : std::span<const double>();
  }

private:
  // Those of a damaged surface need not rise.
  void Add(std::size_t direction, double end) {
    std::vector<double>& ends = ends_[direction];
    if (ends.empty() || end > ends.back()) ends.push_back(end);
  }

  std::array<std::vector<double>, 2> ends_;
};

constexpr int kSteps = 8;  // to look along a stretch

void AddCrossings(const Border& border, std::size_t direction, double end, std::vector<double>& places) {
  const auto isBeyond = [&](double place) { return border.At(place).uv[direction] > end; };
  for (int step = 0; step < kSteps; ++step) {
    double before = double(step) / kSteps, after = double(step + 1) / kSteps;
    const bool wasBeyond = isBeyond(before);
    if (isBeyond(after) == wasBeyond) continue;
    for (int halving = 0; halving < 50; ++halving) {
      const double middle = (before + after) / 2;
      (isBeyond(middle) == wasBeyond ? before : after) = middle;
    }
    places.push_back(after);
  }
}

// Cuts a stretch where it comes to the end of a span, and what lies behind it into columns that end there,
// too: the surface is smooth behind each piece.
void AddPieces(const Border& border, const SpanEnds& ends, std::vector<Border>& pieces) {
  double lastU = -HUGE_VAL, lowV = HUGE_VAL, highV = -HUGE_VAL;
  for (int step = 0; step <= kSteps; ++step) {
    const auto [u, v] = border.At(double(step) / kSteps).uv;
    lastU = std::max(lastU, u);
    lowV = std::min(lowV, v);
    highV = std::max(highV, v);
  }
  const auto columnEnds = ends.Between(0, border.lineU, lastU), rowEnds = ends.Between(1, lowV, highV);
  if (pieces.size() + (columnEnds.size() + 1) * (rowEnds.size() + 1) > kMostCells)
    return pieces.push_back(border);

  std::vector<double> rows{0, 1};
  for (const double end : rowEnds) AddCrossings(border, 1, end, rows);
  Border piece = border;
  for (std::size_t column = 0; column <= columnEnds.size(); ++column) {
    piece.highU = column < columnEnds.size() ? columnEnds[column] : HUGE_VAL;
    std::vector<double> places = rows;
    for (const double end : {piece.lowU, piece.highU}) AddCrossings(border, 0, end, places);
    std::ranges::sort(places);
    for (std::size_t i = 1; i < places.size(); ++i) {
      for (const std::size_t k : {0, 1}) {
        piece.from[k] = std::lerp(border.from[k], border.to[k], places[i - 1]);
        piece.to[k] = std::lerp(border.from[k], border.to[k], places[i]);
      }
      // The border reaches into the first column everywhere, into the others here and there.
      if (column == 0 || piece.WidthAt(piece.At(0.5).uv) != 0) pieces.push_back(piece);
    }
    piece.lineU = piece.lowU = piece.highU;
  }
}

// Of each curve one stretch for each span, as it is smooth there.
void AddStretches(Border border, const EdgeUse& use, std::vector<Border>& borders) {
  const std::vector<double> breaks =
      use.isForward ? Breaks(*use.curve, use.start, use.end) : Breaks(*use.curve, use.end, use.start);
  border.use = &use;
  for (std::size_t i = 1; i < breaks.size(); ++i) {
    border.from[0] = breaks[i - 1];
    border.to[0] = breaks[i];
    borders.push_back(border);
  }
}

void AddBorders(const Face& face, std::vector<Border>& borders) {
  const SpanEnds ends(*face.surface);
  UvBox box;
  face.entity->GetUVBox(box);
  for (const Loop& loop : face.loops) {
    std::vector<Border> stretches;
    for (const EdgeUse& use : loop.edges)
      AddStretches({face.surface, nullptr, {}, {}, box.uMin}, use, stretches);
    // A pole has no edge: there the border is a straight line in u and v.
    const std::size_t count = stretches.size();
    for (std::size_t i = 0; i < count; ++i)
      stretches.push_back(
          {face.surface, nullptr, stretches[i].At(1).uv, stretches[(i + 1) % count].At(0).uv, box.uMin});
    for (const Border& stretch : stretches) AddPieces(stretch, ends, borders);
  }
}

}  // namespace

double VolumeOf(const BodyFaces& solid, double* error) {
  std::vector<Border> borders;
  for (const auto& shells : solid.Volumes()) {
    for (const Shell& shell : shells) {
      for (const Face& face : shell) AddBorders(face, borders);
    }
  }
  if (borders.empty()) return NAN;
  const Coordinates origin = borders.front().use->PointAt(0);

  std::priority_queue<Cell> cells;
  double volume = 0, doubt = 0;
  const auto add = [&](const Cell& cell) {
    volume += cell.Volume();
    doubt += cell.Error();
    cells.push(cell);
  };
  for (const Border& border : borders) add(Cell(border, origin));
  // Where the error is greatest, the cells become smaller.
  while (doubt > kVolumePrecision * std::abs(volume) && cells.size() < kMostCells) {
    const Cell worst = cells.top();
    cells.pop();
    volume -= worst.Volume();
    doubt -= worst.Error();
    for (const Cell& cell : worst.Split()) add(cell);
  }
  if (error != nullptr) *error = doubt;
  return volume;
}
