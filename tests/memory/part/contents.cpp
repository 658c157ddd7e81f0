// What a part says beside its features, and beside what products say, too.
#include <memory>

#include "norvlumo/reader.h"
#include "tests/memory/part/part_host.h"
#include "tests/support/made_annotations.h"

namespace norvlumo::memory {

void PartHost::SayOfPart(int id, Choices& choices) {
  switch (choices.Number(1, 9)) {
    case 1: {
      said_.selectionSets.push_back({id, Text("Selection", id)});
      const char* name = said_.selectionSets.back().name.c_str();
      Call(Text("selection set ", name), [&](auto& part) { return part.CreateSelectionSet(name); });
      break;
    }
    case 2: {
      SaidBody& body = *choices.Among(said_.bodies);
      if (body.publication) return;
      body.publication = Text("Body", id);
      Call(Text("publish ", body.Text()),
           [&](auto& part) { return part.PublishBody(body.number, body.publication->c_str()); });
      break;
    }
    case 3: {
      SaidBody& body = *choices.Among(said_.bodies);
      const SaidParameter& parameter = body.parameters.emplace_back(choices, Text("BodyParameter", id));
      Call(Text("parameter of ", body.Text()),
           [&](auto& part) { return part.SetBodyLevelParameter(parameter.ForHost(), body.number); });
      break;
    }
    case 4: {
      said_.notes.push_back(Text("Note ", id, " größer"));
      KvWDrwText note = testing::MakeText(said_.notes.back());
      Call(said_.notes.back(), [&](auto& part) {
        if constexpr (requires { part.SetAnnotationText(&note); }) {
          return part.SetAnnotationText(&note);
        } else {
          return part.SetAnnotation(&note);
        }
      });
      break;
    }
    case 5:
      said_.showsPlanes = false;
      Call("no planes", [](auto& part) { return part.SetDefaultPlanesOff(); });
      break;
    default:
      SayOfDocument(id, choices);
  }
}

SeenContents PartHost::ContentsOf(CKvPart& part) {
  SeenContents seen;
  part.CollectNamedViews();
  for (int i = 0; const CKvNamedView* view = part.GetNamedView(i); ++i) {
    seen.views.push_back(std::make_unique<CKvNamedView>(*view));
  }
  part.GetStartupView(seen.firstView);
  seen.properties = part.GetPartProductInfo();
  std::int32_t count = 0;
  part.CollectParameters(count);
  for (int i = 0; i < count; ++i) part.GetParameterObject(i, seen.parameters.emplace_back());
  return seen;
}

}  // namespace norvlumo::memory
