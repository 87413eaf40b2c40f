// The commands that draw: shot and sheet.

#include "driver.h"
#include "engine/canvas/canvas.h"
#include "engine/canvas/image.h"
#include "engine/canvas/rect_transform.h"
#include "engine/canvas/text.h"
#include "engine/platform/screen.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "engine/render/rendering.h"

namespace {

constexpr int kCell = 240;
constexpr int kMaxColumns = 16;
constexpr float kLabelHeight = 30;
constexpr float kLabelFontSize = 20;
constexpr Color kBackdrop{0.42f, 0.47f, 0.6f, 1};

std::filesystem::path TakePicturePath(Arguments& arguments) {
    std::filesystem::path file = arguments.Rest();
    if (file.has_parent_path())
        std::filesystem::create_directories(file.parent_path());
    return file;
}

/// "people", "models/people" and "assets/models/people" are the same folder.
std::vector<std::string> ModelsUnder(std::string_view folder) {
    for (const std::string_view step : {"assets", "/", "models", "/"})
        if (folder.starts_with(step))
            folder.remove_prefix(step.size());
    const std::string prefix = std::string(folder) + (folder.empty() || folder.ends_with('/') ? "" : "/");
    std::vector<std::string> names = Assets::List(Model::kFolder);
    std::erase_if(names, [&](const std::string& name) {
        return !name.starts_with(prefix) || std::filesystem::path(name).filename().string().starts_with('_');
    });
    return names;
}

Ref<Object> AddBox(const Ref<Object>& parent, Vec2 centreFromTopLeft, Vec2 size) {
    const Ref<Object> box = Object::Create("Box", parent);
    RectTransform& rect = RectTransform::Of(*box);
    rect.SetAnchors({0, 1}, {0, 1});
    rect.SetSize(size);
    rect.SetAnchoredPosition({centreFromTopLeft.x, -centreFromTopLeft.y});
    return box;
}

/// Seen from the front, a little from its side and from above, as large as the cell allows.
void AddModel(const Ref<Object>& cell, const Ref<Model>& model) {
    const Quat pose = Math::Euler({-22, 0, 0}) * Math::Euler({0, 145, 0});
    Vec3 min(std::numeric_limits<float>::max());
    Vec3 max = -min;
    for (const MeshVertex& vertex : model->Mesh().vertices) {
        min = glm::min(min, pose * vertex.position);
        max = glm::max(max, pose * vertex.position);
    }
    if (model->Mesh().vertices.empty())
        return;
    const float scale = (kCell - kLabelHeight) * 0.9f / std::max({max.x - min.x, max.y - min.y, 1e-3f});
    const Ref<Object> figure = Object::Create("Model", cell);
    figure->SetLocalRotation(pose);
    figure->SetLocalScale(scale);
    figure->SetLocalPosition(Vec3(0, kLabelHeight / 2, 0) - (min + max) / 2.0f * scale);
    figure->AddComponent<ModelRenderer>([&](ModelRenderer& renderer) { renderer.SetModel(model); });
}

Ref<Object> LayOutSheet(const std::vector<std::string>& names, int columns) {
    const Ref<Object> sheet = Object::Create("Sheet");
    sheet->AddComponent<Canvas>([](Canvas& canvas) {
        canvas.SetReferenceSize({0, 0});
        canvas.SetSortingOrder(std::numeric_limits<int>::max() - 1);
    });
    AddBox(sheet, Vec2(Screen::Size()) / 2.0f, Vec2(Screen::Size()) + 2.0f)->AddComponent<Image>()->SetColor(kBackdrop);
    for (int i = 0; i < std::ssize(names); ++i) {
        const Vec2 centre = (Vec2(i % columns, i / columns) + 0.5f) * float(kCell);
        AddModel(AddBox(sheet, centre, Vec2(kCell)), Assets::Load<Model>(names[i]));
        const Ref<Text> label = AddBox(sheet, centre + Vec2(0, (kCell - kLabelHeight) / 2), {kCell - 8, kLabelHeight})
                                    ->AddComponent<Text>();
        label->SetFontSize(kLabelFontSize);
        label->SetWrap(false);
        label->SetText(names[i]);
    }
    return sheet;
}

void Sheet(Driver&, Arguments& arguments) {
    const std::vector<std::string> names = ModelsUnder(arguments.Word());
    const std::filesystem::path file = TakePicturePath(arguments);
    if (names.empty())
        Fail("there are no models in that folder");
    const int count = static_cast<int>(names.size());
    const int columns = std::min({count, kMaxColumns, static_cast<int>(std::ceil(std::sqrt(count * 1.5)))});
    const glm::ivec2 size = glm::ivec2(columns, (count + columns - 1) / columns) * kCell;

    // The screen is never wider than 3:4, so the sheet is the top of a taller one. No frame runs meanwhile.
    const glm::ivec2 window = Screen::WindowSize();
    Screen::SetWindowSize({size.x, std::max(size.y, size.x * 4 / 3)});
    const Ref<Object> sheet = LayOutSheet(names, columns);
    Picture picture = Rendering::CaptureFrame();
    sheet->Destroy();
    Screen::SetWindowSize(window);

    picture.size.y = size.y;
    picture.SavePng(file);
}

} // namespace

REGISTER_COMMAND("shot", [](Driver&, Arguments& arguments) { Rendering::SaveFrame(TakePicturePath(arguments)); });
REGISTER_COMMAND("sheet", Sheet);
