// The commands that draw: shot, sheet and strip.

#include "contact_sheet.h"
#include "driver.h"
#include "engine/animation/animator_controller.h"
#include "engine/assets/document.h"
#include "engine/render/material.h"
#include "engine/render/model.h"

namespace {

// Also the number given to Compose, so that the layout and the count of pictures for each clip
// agree.
constexpr int kStripMoments = 8;

// Returns the path unchanged once its folder exists, so a picture can go into a folder that is yet
// to be made. A bare file name has no folder to make and skips that step.
std::filesystem::path PicturePath(std::filesystem::path file) {
    if (file.has_parent_path())
        std::filesystem::create_directories(file.parent_path());
    return file;
}

/// The words that may close a sheet or a strip.
struct SheetOptions {
    ContactSheet::View view;
    ContactSheet::Subject subject;
    std::string only;
};

// Sets the clips, the clip index and the moment together. A negative index is how FindClip reports
// an unknown name.
void Pose(ContactSheet::Subject& subject, const std::string& clips, const std::string& clip, float seconds) {
    subject.clips = Assets::Load<AnimatorController>(clips);
    subject.clip = subject.clips->FindClip(clip);
    subject.seconds = seconds;
    if (subject.clip < 0)
        Fail("animations/{} has no clip \"{}\"", clips, clip);
}

// Reads to the end of the arguments, so callers must take their fixed words first. The options may
// come in any order, and a repeated one overrides the earlier.
SheetOptions TakeOptions(Arguments& arguments) {
    SheetOptions options;
    while (!arguments.IsEmpty()) {
        const std::string word = arguments.Word();
        if (word == "turn") {
            options.view.turn = static_cast<float>(arguments.Number());
        } else if (word == "pitch") {
            options.view.pitch = static_cast<float>(arguments.Number());
        } else if (word == "cell") {
            // A request for 20 gives 64, and one for 5000 gives 1024.
            options.view.cellPixels = std::clamp(arguments.Integer(), 64, 1024);
        } else if (word == "only") {
            options.only = arguments.Word();
        } else if (word == "holding") {
            options.subject.held = Assets::Load<Model>(arguments.Word());
        } else if (word == "pose") {
            // Both words are taken before the call, because C++ does not fix the order in which
            // the arguments of a call are evaluated.
            const std::string clips = arguments.Word(), clip = arguments.Word();
            Pose(options.subject, clips, clip, static_cast<float>(arguments.Seconds()));
        } else {
            Fail("\"{}\" is not one of turn, pitch, cell, only, holding and pose", word);
        }
    }
    return options;
}

/// Nobody should have to judge a figure in its rest pose.
void PoseFigure(ContactSheet::Subject& subject) {
    // A pose that is already chosen stays, and a model without this joint is drawn unposed. The
    // model must be set before this is called.
    if (subject.clips || subject.model->FindJoint("Hips") < 0)
        return;
    if (subject.model->AssetName().starts_with("zombies/"))
        Pose(subject, "zombies/common", "Zombie_Run", 0.1f);
    else if (subject.held)
        Pose(subject, "people/two_handed_gun", "Aim", 0);
    else
        Pose(subject, "people/showcase", "Default", 0);
}

/// The files of an asset folder, each followed by its variants.
std::vector<std::string> ListWithVariants(std::string_view folder) {
    std::vector<std::string> names;
    for (const std::string& name : Assets::List(folder)) {
        // With a variant "red", the name "people/base" gives "people/base" and then
        // "people/base_red".
        names.push_back(name);
        for (const std::string& variant : Document::Variants(fmt::format("{}/{}.json", folder, name)))
            names.push_back(fmt::format("{}_{}", name, variant));
    }
    return names;
}

void DrawSheet(Driver&, Arguments& arguments) {
    std::string folder = arguments.Word();
    const std::string file = arguments.Word();
    const SheetOptions options = TakeOptions(arguments);
    // The order matters: "assets/models/zombies" loses "assets/" first and only then starts with
    // "models/", which leaves "zombies".
    for (const std::string_view prefix : {"assets/", "models/"}) {
        if (folder.starts_with(prefix))
            folder.erase(0, prefix.size());
    }
    // The closing slash keeps "people" from also matching a folder such as "people_old".
    if (!folder.ends_with('/'))
        folder += '/';
    // A plain "models" had no slash to be stripped by above. An empty folder is a prefix of every
    // name, so all models match.
    if (folder == "models/")
        folder.clear();
    // A folder of materials is shown on the player's body.
    const bool ofMaterials = folder.starts_with("materials/");
    // "materials/guns/" becomes "guns/", to fit names that are listed relative to the material
    // folder.
    if (ofMaterials)
        folder.erase(0, folder.find('/') + 1);

    ContactSheet sheet(options.view);
    for (const std::string& name : ListWithVariants(ofMaterials ? Material::kFolder : Model::kFolder)) {
        // A leading underscore, in the file's name or in that of a folder on the way, keeps an
        // asset off the sheet.
        const bool partial = name.starts_with('_') || name.find("/_") != std::string::npos;
        if (!name.starts_with(folder) || partial || name.find(options.only) == std::string::npos)
            continue;
        // A fresh copy for each picture: PoseFigure leaves a subject alone once it has clips, so a
        // shared one would carry the first figure's pose to all the others.
        ContactSheet::Subject subject = options.subject;
        subject.model = Assets::Load<Model>(ofMaterials ? "people/base" : name);
        subject.material = ofMaterials ? Assets::Load<Material>(name) : nullptr;
        subject.label = fmt::format("{} {}", name.substr(folder.size()), subject.model->Mesh().TriangleCount());
        PoseFigure(subject);
        if (subject.model->Mesh().TriangleCount() > 0)
            sheet.Add(subject);
    }
    if (sheet.Count() == 0)
        Fail("there is nothing to draw under \"{}\"", folder);
    // Makes the grid wider than high: 10 pictures give the root of 15, rounded up to 4. A single
    // picture would give 2, hence the cap at the count.
    sheet.Compose(std::min(sheet.Count(), Math::CeilToInt(std::sqrt(sheet.Count() * 1.5)))).SavePng(PicturePath(file));
}

void DrawStrip(Driver&, Arguments& arguments) {
    const Ref<Model> model = Assets::Load<Model>(arguments.Word());
    const std::string clips = arguments.Word(), file = arguments.Word();
    SheetOptions options = TakeOptions(arguments);
    // Set after the options are read, since they bring a whole new subject.
    options.subject.model = model;

    ContactSheet sheet(options.view);
    for (const Clip& clip : Assets::Load<AnimatorController>(clips)->Clips()) {
        // The name filter sits in the loop condition, so a clip that does not match adds no
        // pictures at all.
        for (int i = 0; i < kStripMoments && clip.name.find(options.only) != std::string::npos; ++i) {
            // A looping clip ends where it begins, so its end is left out: 2 seconds give 0, 0.25
            // and so on to 1.75. Any other clip is divided by 7, so that the eighth picture shows
            // its very end.
            const float seconds = clip.length * static_cast<float>(i) / (clip.loop ? kStripMoments : kStripMoments - 1);
            // Replaces whatever pose the options asked for.
            Pose(options.subject, clips, clip.name, seconds);
            options.subject.label = fmt::format("{} {:.2f}", clip.name, seconds);
            sheet.Add(options.subject);
        }
    }
    if (sheet.Count() == 0)
        Fail("animations/{} has no such clip", clips);
    sheet.Compose(kStripMoments).SavePng(PicturePath(file));
}

} // namespace

REGISTER_COMMAND("shot", [](Driver&, Arguments& arguments) { Rendering::SaveFrame(PicturePath(arguments.Rest())); });
REGISTER_COMMAND("sheet", DrawSheet);
REGISTER_COMMAND("strip", DrawStrip);
