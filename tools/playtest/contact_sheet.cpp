/*
 * Renders models into small labelled pictures and lays them out in a grid. Add builds a temporary
 * stage with the figure, a floor, a sun and a camera, renders it at double size, shrinks the
 * result into a cell and destroys the stage. Compose then copies the stored cells row by row into
 * one sheet. All cells share the view's size, which the copying relies on.
 */
#include "contact_sheet.h"

#include "engine/animation/pose_binding.h"
#include "engine/render/camera.h"
#include "engine/render/environment.h"
#include "engine/render/model.h"
#include "engine/render/model_renderer.h"
#include "engine/render/texture.h"

#pragma clang diagnostic ignored "-Wunused-function"
#include <stb/stb_easy_font.h>

namespace {

// Models go on this layer, and the sun and the camera are masked to it, so the camera leaves out
// whatever the scene has on other layers.
constexpr int kStageLayer = 31;
constexpr int kOversampling = 2;
constexpr float kFieldOfView = 20;
constexpr Color kBackdrop{0.17f, 0.2f, 0.36f};
constexpr Color kFloor{0.33f, 0.58f, 0.42f};

Ref<ModelRenderer> Show(const Ref<Model>& model, const Ref<Object>& parent) {
    const Ref<Object> object = Object::Create("Exhibit", parent);
    object->SetLayer(kStageLayer);
    return object->AddComponent<ModelRenderer>([&](ModelRenderer& renderer) { renderer.SetModel(model); });
}

void Exhibit(const ContactSheet::Subject& subject, const Ref<Object>& stage, float turn) {
    const Ref<ModelRenderer> renderer = Show(subject.model, stage);
    renderer->SetMaterial(subject.material);
    Object& figure = renderer->Owner();
    // Add turns the mesh's centre by the same angle; if the two differ, the camera aims beside the
    // figure.
    figure.SetLocalEulerAngles({0, 180 - turn, 0});
    // Hung under the hand, the object follows it when the pose is applied below. A figure without
    // that hand is shown with nothing in it.
    if (const Ref<Object> hand = figure.FindDescendant("HandR"); hand && subject.held)
        Show(subject.held, hand);
    if (subject.clips) {
        // One joint for each target of the clips, as Sample fills the pose by position. Without
        // clips the figure keeps the pose it was created in.
        std::vector<JointPose> pose(subject.clips->Targets().size());
        subject.clips->Clips().at(subject.clip).Sample(subject.seconds, pose);
        PoseBinding binding;
        binding.Bind(figure, *subject.clips);
        binding.Apply(pose);
    }
}

/// Averages blocks of a square picture whose bottom row comes first.
Picture Shrink(const std::vector<std::uint8_t>& large, int side) {
    Picture picture{{side, side}, std::vector<std::uint8_t>(static_cast<size_t>(side) * side * 4)};
    const int largeSide = side * kOversampling;
    for (int i = 0; i < std::ssize(picture.pixels); ++i) {
        // Turns the picture the right way up: for a side of 100, the first pixel written belongs
        // to the top row and is read from y = 99, the last row of the source.
        const int channel = i % 4, x = i / 4 % side, y = side - 1 - i / 4 / side;
        int sum = 0;
        for (int dy = 0; dy < kOversampling; ++dy) {
            for (int dx = 0; dx < kOversampling; ++dx)
                sum += large[((y * kOversampling + dy) * largeSide + x * kOversampling + dx) * 4 + channel];
        }
        // Alpha is set to opaque whatever was rendered; colours are the mean of four samples.
        picture.pixels[i] = channel == 3 ? 255 : sum / (kOversampling * kOversampling);
    }
    return picture;
}

void Fill(Picture& picture, glm::ivec2 from, glm::ivec2 to, std::uint8_t grey) {
    // Only the far edge is cut to the picture, so `from` must not be negative. Alpha is left as it
    // is, since three of the four bytes are written.
    to = glm::min(to, picture.size);
    for (int y = from.y; y < to.y; ++y) {
        for (int x = from.x; x < to.x; ++x)
            std::fill_n(&picture.pixels[(static_cast<size_t>(y) * picture.size.x + x) * 4], 3, grey);
    }
}

void WriteLabel(Picture& picture, std::string label) {
    constexpr int kLineHeight = 12;
    // Matches the 16-byte vertex that stb_easy_font writes: three floats and a colour.
    struct Corner {
        Vec3 position;
        std::uint32_t color;
    };
    // Letters are doubled if the label still fits: a width of 40 needs 84 pixels, so a cell of 100
    // takes it and one of 80 does not.
    const int zoom = 2 * (stb_easy_font_width(label.data()) + 2) <= picture.size.x ? 2 : 1;
    const glm::ivec2 origin{2, picture.size.y - kLineHeight * zoom};
    Fill(picture, {0, origin.y - 2}, picture.size, 24);
    std::vector<Corner> corners(label.size() * 64);
    const int strokes = stb_easy_font_print(0, 0, label.data(), nullptr, corners.data(),
                                            static_cast<int>(corners.size() * sizeof(Corner)));
    // The font yields rectangles of four corners each; the first and the third lie opposite one
    // another and are enough to fill it.
    for (size_t i = 0; i < static_cast<size_t>(strokes); ++i)
        Fill(picture, origin + glm::ivec2(corners[i * 4].position) * zoom,
             origin + glm::ivec2(corners[i * 4 + 2].position) * zoom, 255);
}

} // namespace

void ContactSheet::Add(const Subject& subject) {
    const Ref<Object> stage = Object::Create("SheetStage");
    Exhibit(subject, stage, m_view.turn);

    const MeshData& mesh = subject.model->Mesh();
    // Half the diagonal of the bounds, so the mesh fits from any angle. A clip may reach beyond
    // the bounds and gets a wider margin, and the minimum keeps the distance above zero for an
    // empty mesh.
    const float radius = std::max(0.01f, glm::length(mesh.Size()) / 2) * (subject.clips ? 1.15f : 1.05f);
    const Vec3 centre = Math::Euler(0, 180 - m_view.turn, 0) * mesh.Center();
    const Ref<ModelRenderer> floor = Show(Assets::Load<Model>("box"), stage);
    floor->SetColor(kFloor);
    floor->Owner().SetLocalScale(Vec3(8, 0.02f, 8) * radius);
    // The slab is 0.02 radii thick, so with its middle 0.011 below the lowest point its top stays
    // 0.001 under the feet and does not flicker against them.
    floor->Owner().SetLocalPosition(Math::WithY(centre, mesh.boundsMin.y - 0.011f * radius));

    // The distance at which half the field of view, 10 degrees, spans the radius: about 5.7 radii.
    const float distance = radius / std::tan(kFieldOfView / 2 * Math::kDegToRad);
    const Ref<Sun> sun = Object::Create("Sun", stage)->AddComponent<Sun>();
    sun->Owner().SetEulerAngles({45, -20, 0}); // From behind the camera, so that the sides on show are lit.
    sun->cullingMask = LayerMask::Of(kStageLayer);

    const Ref<RenderTexture> target = RenderTexture::GetTemporary(glm::ivec2(m_view.cellPixels * kOversampling));
    const Ref<Camera> camera = Object::Create("Camera", stage)->AddComponent<Camera>([&](Camera& lens) {
        lens.fieldOfView = kFieldOfView;
        lens.nearClip = distance / 2;
        lens.farClip = distance * 3;
        lens.cullingMask = LayerMask::Of(kStageLayer);
        lens.background = kBackdrop;
        lens.targetTexture = target;
    });
    const Quat look = Math::Euler(m_view.pitch, 0, 0);
    // The camera stands a little below the centre, which lifts the figure in the picture, away
    // from the label along the bottom edge.
    camera->Owner().SetPositionAndRotation(centre - look * Vec3(0, 0.08f * radius, distance), look);

    // The scene's environment is swapped for a default one during the render, so cells do not
    // depend on where they are taken. It must be put back afterwards.
    const Environment air = std::exchange(Environment::Current(), {});
    camera->Render();
    m_cells.push_back(Shrink(target->ReadPixels(), m_view.cellPixels));
    WriteLabel(m_cells.back(), subject.label);
    Environment::Current() = air;
    RenderTexture::ReleaseTemporary(target);
    // Everything made here hangs under the stage and goes with it.
    stage->Destroy();
}

Picture ContactSheet::Compose(int columns) const {
    const int side = m_view.cellPixels;
    // The row count is rounded up: seven cells in three columns need (7 + 2) / 3 = 3 rows.
    // `columns` must be above zero.
    Picture sheet{glm::ivec2(columns, (Count() + columns - 1) / columns) * side, {}};
    // Sets alpha to opaque, which Fill does not touch; the grey then shows wherever the last row
    // has no cell.
    sheet.pixels.assign(static_cast<size_t>(sheet.size.x) * sheet.size.y * 4, 255);
    Fill(sheet, {0, 0}, sheet.size, 24);
    for (int i = 0; i < Count(); ++i) {
        for (int y = 0; y < side; ++y) {
            const int left = i % columns * side;
            // Index of the row's first pixel in the sheet. With three columns and a side of 100,
            // cell 4 starts at x = 100, y = 100.
            const size_t start = static_cast<size_t>(i / columns * side + y) * sheet.size.x + left;
            std::copy_n(&m_cells[i].pixels[static_cast<size_t>(y) * side * 4], side * 4, &sheet.pixels[start * 4]);
        }
    }
    return sheet;
}
