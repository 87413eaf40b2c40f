/*
 * Loads a GLSL file once per name, pastes its includes into it and scans the result for uniforms,
 * which become the shader's properties. Find does this on the first request through
 * ReadWithIncludes and ReadUniforms, and answers later ones from a map that nothing is removed
 * from, so its references stay valid.
 */
#include "engine/render/shader.h"

#include "engine/assets/asset.h"

#include <algorithm>
#include <map>
#include <sstream>

namespace {

/// Adds what a line such as `uniform vec4 _Color; // = 1 1 1 1` declares.
void ReadUniforms(std::string line, std::vector<Shader::Property>& properties) {
    glm::vec4 fallback(0);
    // Numbers left out stay 0: `// = 0.5` gives 0.5, 0, 0, 0. The classic locale keeps the point a
    // decimal sign whatever the global locale is.
    if (const std::size_t mark = line.find("// ="); mark != line.npos) {
        std::istringstream numbers(line.substr(mark + 4));
        numbers.imbue(std::locale::classic());
        numbers >> fallback.x >> fallback.y >> fallback.z >> fallback.w;
    }
    line.resize(std::min(line.size(), line.find(';')));
    std::ranges::replace(line, ',', ' ');

    std::istringstream words(line);
    std::string type;
    do
        words >> type;
    while (words && (type == "uniform" || type == "highp" || type == "mediump" || type == "lowp"));
    using Type = Shader::PropertyType;
    const Type kind = type == "float" ? Type::Float : (type.starts_with("sampler") ? Type::Texture : Type::Vector);
    for (std::string name; words >> name;) {
        // Both stages may declare the same uniform; the first one is kept, with its fallback.
        if (!name.starts_with("u_") && !name.ends_with("_TexelSize") &&
            std::ranges::count(properties, ShaderProperty(name), &Shader::Property::name) == 0)
            properties.push_back({name, kind, fallback});
    }
}

std::string ReadWithIncludes(const std::string& name, int depth) {
    constexpr int kDeepestInclude = 8;
    const std::string file = "shaders/" + name + ".glsl";
    if (depth > kDeepestInclude)
        throw AssetError(file + ": includes itself");
    std::string source;
    std::istringstream lines(Assets::ReadText(file));
    for (std::string line; std::getline(lines, line);) {
        constexpr std::string_view kInclude = "#include \"";
        // The name lies between the quote and the extension: in `#include "picture.glsl"` it has
        // 17 - 10 = 7 letters, and is looked up under `include/`.
        if (line.starts_with(kInclude))
            source += ReadWithIncludes("include/" + line.substr(kInclude.size(), line.find(".glsl") - kInclude.size()),
                                       depth + 1);
        else
            source += line + '\n';
    }
    return source;
}

} // namespace

const Shader& Shader::Find(std::string_view name) {
    static std::map<std::string, Shader, std::less<>> shaders;
    if (const auto found = shaders.find(name); found != shaders.end())
        return found->second;

    // Enters the map only once it has been read, so a failure that throws leaves no half-filled
    // entry.
    Shader shader;
    shader.m_name = name;
    shader.m_source = ReadWithIncludes(shader.m_name, 0);
    std::istringstream lines(shader.m_source);
    for (std::string line; std::getline(lines >> std::ws, line);) {
        if (line.starts_with("uniform "))
            ReadUniforms(line, shader.m_properties);
        shader.m_flatFaces |= line == "#define FLAT_FACES";
    }
    return shaders.emplace(name, std::move(shader)).first->second;
}

bool Shader::Declares(ShaderProperty property) const {
    return std::ranges::find(m_properties, property, &Property::name) != m_properties.end();
}
