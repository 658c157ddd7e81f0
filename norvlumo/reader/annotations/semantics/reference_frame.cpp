/*
 * Splits the flat lists of a reference frame into compartments, datums, nested groups and their
 * modifiers. GetCompartment works out which cells belong to a compartment, and ParseCells turns
 * such a range into single datums and groups, one level of nesting at a time. The ranges travel
 * inside the created objects, which go on reading the blocks of the same frame, so the positions
 * they carry must keep fitting those blocks. ISO frames differ from the others: only they have
 * nesting and lists of modifiers, while degrees of freedom, compartment flags and modifier values
 * belong to the others.
 */
#include "norvlumo/reader/annotations/semantics/reference_frame.h"

#include "norvlumo/reader/annotations/context.h"

using namespace norvlumo::tps;

namespace {

// Each code with its position, up to the last one given. Under ISO a position has a list, which a 0 or a
// negative number ends.
bool ReadModifiers(const Data& stored, std::int32_t last, bool isIso,
                   std::vector<std::pair<std::int32_t, std::int32_t>>& codes) {
  // True while a positive code has come since the last negative number; a negative one without
  // that makes an ISO list unreadable. The ISO list 10, 11, -1, 0, 12 gives 10 and 11 to position
  // 0, nothing to position 1 and 12 to position 2. Otherwise each integer is a position of its
  // own. The pairs are appended to what the caller already has, which GetSurface relies on.
  bool hasCodes = false;
  for (std::int32_t i = 0, position = 0; i < stored.Ints() && position <= last; ++i) {
    const std::int32_t code = stored.Int(i);
    if (isIso && code < 0 && !hasCodes) return false;
    if (code != 0) hasCodes = code > 0;
    if (isIso ? code > 0 : code != 0) codes.emplace_back(position, code);
    if (!isIso || code <= 0) ++position;
  }
  return true;
}

// Walks the cells and keeps count of groups opened and closed: a negative number opens that many
// at its cell, a positive one closes that many. Only the outermost groups are made here;
// GetElements comes back with their inner range. A list that closes too much or ends with an open
// group gives no result.
CKv_ERROR ParseCells(const CKvTPSObject& frame, const CellRange& cells, Collection& result) try {
  result.reset();
  std::vector<std::unique_ptr<CKvObject>> datums;
  std::int32_t opened = 0, closed = 0, groups = 0;
  CellRange group;
  for (std::int32_t cell = cells.first; cell <= cells.last; ++cell) {
    const std::int32_t value = ItemOr(cells.nesting, cell - cells.first);
    const bool wasOutside = opened == closed;
    (value < 0 ? opened : closed) += std::abs(value);
    if (closed > opened) return CKV_NOTHING;
    if (wasOutside && value == 0) {
      // The number of groups closed so far goes along, so that GetSurface can count the group
      // modifiers that come before this datum.
      datums.push_back(std::make_unique<CKvTPSDRFSingleDatum>(
          frame, cell, cells.nesting.empty() ? 0 : cells.offset + closed));
    } else if (wasOutside) {
      // The group's own opening is taken off, and its closing below likewise. From -2, 1, 1 the
      // group keeps -1, 1, 0: an inner group of two cells and a single datum. Otherwise
      // GetElements would return the same group again.
      group = {0, cells.offset + groups++, cell, cell, {value + 1}};
    } else if (opened != closed) {
      group.nesting.push_back(value);
    } else {
      group.nesting.push_back(value - 1);
      // Groups are numbered in the order in which they close, so an inner group comes before the
      // one around it.
      group.index = cells.offset - 1 + closed;
      group.last = cell;
      datums.push_back(std::make_unique<CKvTPSDRFDatumGroup>(frame, group));
    }
  }
  if (opened == closed) result = Collect(std::move(datums));
  return DoneIf(opened == closed);
} catch (...) {
  return CKV_NOT_BUILT;
}

}  // namespace

CKv_ERROR CKvTPSReferenceFrame::GetFrameBoxTexts(std::array<std::string, 3>& texts) const {
  texts = {};
  std::int32_t i = 0;
  for (std::string& text : texts) {
    const Object* literal = context_->Any(Data(object_, "FrameBoxBloc").Id(i++));
    // The first missing literal ends the list; the texts after it stay empty and the status is
    // still CKV_DONE.
    if (literal == nullptr) break;
    if (const CKv_ERROR status = ReadLiteralText(literal, text); status != CKV_DONE) return status;
  }
  return CKV_DONE;
}

CKv_ERROR CKvTPSReferenceFrame::GetSemantic(std::unique_ptr<CKvTPSDRFSemantic>& semantic) const {
  return MakeIf(true, object_, context_, semantic);
}

// The index is 0 to 2. A compartment without cells gives CKV_DONE and null.
CKv_ERROR CKvTPSDRFSemantic::GetCompartment(std::size_t index, Compartment& compartment) const try {
  constexpr std::int32_t kNextCompartment = 1, kSameCompartment = 2;
  compartment.reset();
  const Data separators(object_, "FrameBloc");
  std::array<std::int32_t, 3> counts{};
  std::size_t current = 0;
  // A separator stands between two cells, so there is one cell more than integers, and the
  // fallback counts that last one. From 2, 1 the first compartment gets two cells and the second
  // gets one.
  for (std::int32_t i = 0; separators && i <= separators.Ints() && current < counts.size(); ++i) {
    const std::int32_t separator = separators.Int(i, kSameCompartment);
    if (!IsOneOf(separator, kNextCompartment, kSameCompartment)) break;
    ++counts[current];
    if (separator == kNextCompartment) ++current;
  }
  if (counts[index] == 0) return CKV_DONE;

  const std::int32_t first = (index > 0 ? counts[0] : 0) + (index > 1 ? counts[1] : 0);
  CellRange cells{static_cast<std::int32_t>(index), 0, first, first + counts[index] - 1};
  // Without ISO no object is passed, so the nesting stays empty and every cell becomes a single
  // datum.
  const Data nesting(context_->IsIsoFamily() ? object_ : nullptr, "DRFCollectionsBloc");
  std::int32_t open = 0;
  for (std::int32_t i = 0; i < nesting.Ints() && i <= cells.last; ++i) {
    // The number is read as 16 bits with a sign, so 65535 means -1, one opened group.
    const std::int32_t value = static_cast<std::int16_t>(nesting.Int(i));
    if (i > INT16_MAX) return CKV_NOTHING;
    if (i >= first) {
      cells.nesting.push_back(value);
    } else {
      // Cells before the compartment only feed the balance and the number of closed groups. If a
      // group is still open where the compartment begins, it would cross the border, and no
      // compartment is made.
      open -= value;
      cells.offset += std::max(value, 0);
    }
  }
  if (open == 0) compartment = std::make_unique<CKvTPSDRFElements>(*this, std::move(cells));
  return DoneIf(open == 0);
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvTPSDRFSemantic::GetReferenceSurface(Surface& surface) const {
  return context_->Build(context_->Any(Data(object_, "DRFBloc").Id(0)), surface, CKV_DONE);
}

CKv_ERROR CKvTPSDRFSemantic::GetBasicDimensions(Collection& dimensions) const {
  return context_->GetBasicDimensions(object_, dimensions);
}

// A group left open at the compartment's end is noticed only here, since GetCompartment checks
// just the cells before it.
CKv_ERROR CKvTPSDRFElements::GetDatums(Collection& datums) const { return ParseCells(*this, cells_, datums); }

CKv_ERROR CKvTPSDRFElements::GetDegreesOfFreedom(std::array<bool, 6>& flags) const {
  const std::int32_t bits = context_->IsIsoFamily() ? 0 : Data(object_, "DRFDOFBloc").Int(cells_.index);
  // Bit i is flag i: 5 sets the flags 0 and 2.
  for (std::size_t i = 0; i < flags.size(); ++i) flags[i] = (bits >> i & 1) != 0;
  return DoneIf(!context_->IsIsoFamily(), CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR CKvTPSDRFElements::GetCompartmentFlag(bool& flag) const {
  const Data stored(object_, "DRFBloc");
  // The flags are the last three integers, behind one integer for each cell. The size check keeps
  // a cell's modifier from being taken for a flag. With two cells and five integers, the
  // compartment 1 reads the place 3.
  flag = !context_->IsIsoFamily() && stored.Ints() >= Data(object_, "FrameBloc").Ids() + 3 &&
         stored.Int(stored.Ints() - 3 + cells_.index) != 0;
  return DoneIf(!context_->IsIsoFamily(), CKV_NOTHING_TO_RESOLVE);
}

CKv_ERROR CKvTPSDRFDatum::GetModifiers(Collection& modifiers) const try {
  modifiers.reset();
  const bool isGroup = type_ == kGroup;
  // Groups look up their number in "DRFModifierBloc", single datums their cell in "DRFBloc".
  const std::int32_t own = isGroup ? cells_.index : cells_.first;
  std::vector<std::pair<std::int32_t, std::int32_t>> codes;
  if (!ReadModifiers(Data(object_, isGroup ? "DRFModifierBloc" : "DRFBloc"), own, context_->IsIsoFamily(),
                     codes))
    return CKV_NOTHING;
  std::vector<std::unique_ptr<CKvObject>> made;
  for (const auto& [position, code] : codes) {
    // The list also holds the earlier positions. A group passes the cell after its last one, so
    // that GetSurface counts the modifiers of its own cells as coming before it.
    if (position == own)
      made.push_back(std::make_unique<CKvTPSDatumModifier>(*this, code, isGroup ? cells_.last + 1 : own,
                                                           isGroup ? own : cells_.offset));
  }
  modifiers = Collect(std::move(made));
  return CKV_DONE;
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvTPSDRFDatum::GetDatumType(std::int32_t& type) const {
  type = type_;
  return CKV_DONE;
}

CKv_ERROR CKvTPSDRFSingleDatum::GetDatum(Shape& datum) const {
  return context_->Build(context_->Any(Data(object_, "FrameBloc").Id(cells_.first)), datum);
}

CKv_ERROR CKvTPSDRFDatumGroup::GetElements(Collection& datums) const {
  return ParseCells(*this, cells_, datums);
}

CKv_ERROR CKvTPSDatumModifier::GetModifierType(std::int32_t& type) const {
  // The stored code is the place in the table. Only 1 and 3 mean the same in both, 15 and 16; a 6
  // is 17 under ISO and 27 otherwise.
  constexpr std::array kIsoTypes{0, 15, 0, 16, 0, 0, 17, 18, 0, 19, 20, 21, 22, 23};
  constexpr std::array kOtherTypes{0, 15, 24, 16, 25, 26, 27};
  type = context_->IsIsoFamily() ? ItemOr(kIsoTypes, code_) : ItemOr(kOtherTypes, code_);
  return CKV_DONE;
}

// The surfaces stand in the order of their modifiers.
CKv_ERROR CKvTPSDatumModifier::GetSurface(Surface& surface) const try {
  const auto hasSurface = [](std::int32_t code) { return IsOneOf(code, 10, 11, 12); };
  surface.reset();
  if (!context_->IsIsoFamily() || !hasSurface(code_)) return CKV_NOTHING_TO_RESOLVE;
  const Data ofGroups(object_, "DRFModifierBloc");
  std::vector<std::pair<std::int32_t, std::int32_t>> before;
  // Both calls fill one list: first the codes of the cells before, then those of the groups
  // before. At the first cell or group the limit is -1 and nothing is read.
  if (!ReadModifiers(Data(object_, "DRFBloc"), cell_ - 1, true, before) ||
      !ReadModifiers(ofGroups, group_ - 1, true, before))
    return CKV_NOTHING;
  // Only codes that have a surface move the place on. With 10 and 7 on earlier cells and 11 on an
  // earlier group, two count, and the surface is the id at the place 2.
  const auto index =
      std::ranges::count_if(before, [&](const auto& entry) { return hasSurface(entry.second); });
  return context_->Build(context_->Any(ofGroups.Id(static_cast<std::int32_t>(index))), surface);
} catch (...) {
  return CKV_NOT_BUILT;
}

CKv_ERROR CKvTPSDatumModifier::GetValue(std::int32_t& count, double& value) const {
  count = -1;
  value = 0;
  // Only the codes 2 and 4 outside ISO carry a number, which stands among the reals at the place
  // of the cell.
  if (context_->IsIsoFamily() || !IsOneOf(code_, 2, 4)) return CKV_NOTHING_TO_RESOLVE;
  const Data stored(object_, "DRFBloc");
  if (cell_ >= stored.Reals()) return DoneIf(!stored);
  count = 1;
  value = stored.Real(cell_);
  return CKV_DONE;
}
