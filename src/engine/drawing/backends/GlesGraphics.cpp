/*
 * Implements the Graphics interface with OpenGL ES 3. Resources are made first and named by
 * OpenGL's ids; a Draw call then names its program, vertex array, textures, uniforms and state,
 * and only what differs from the last call is sent. For this the class mirrors the bound textures,
 * program, vertex array, scissor switch and render state, so code that changes any of these in
 * OpenGL must update the mirror too. The bound framebuffer is not mirrored: methods that make,
 * copy or read targets leave theirs bound, and SetTarget has to follow before drawing goes on
 * elsewhere.
 */
#include "engine/drawing/backends/GlesGraphics.h"

#include <algorithm>
#include <epoxy/gl.h>
#include <utility>

#include "engine/base/Log.h"

namespace {

// 8000 triangles of three vertices.
constexpr size_t kMaxQueuedVertices = 3 * 8000;
constexpr int kDrawsUntilRelease = 6000;  // draw calls; one or two seconds of play

// How OpenGL stores a texel, followed by the layout and type in which callers supply it.
struct Format {
  GLenum stored, given, type;
};
Format formatOf(Graphics::Texels texels) {
  switch (texels) {
    case Graphics::eMask:
      return {GL_R8, GL_RED, GL_UNSIGNED_BYTE};
    case Graphics::eDepth:
      return {GL_DEPTH_COMPONENT16, GL_DEPTH_COMPONENT, GL_UNSIGNED_SHORT};
    case Graphics::eColour:
      break;
  }
  return {GL_RGBA8, GL_RGBA, GL_UNSIGNED_BYTE};
}

// OpenGL takes offsets into a bound buffer in the guise of pointers.
const void* offset(size_t bytes) { return reinterpret_cast<const void*>(bytes); }

GLenum typeOf(Graphics::AttributeType type) {
  switch (type) {
    case Graphics::eFloat:
      return GL_FLOAT;
    case Graphics::eSnorm8:
      return GL_BYTE;
    default:
      return GL_UNSIGNED_BYTE;
  }
}

// Records the buffer now bound to GL_ARRAY_BUFFER in the vertex array now bound, so both must be
// bound before. Normalised bytes reach the shader as fractions, 255 as 1. A divisor of 1 moves on
// once per instance, 0 once per vertex.
void setAttribute(const Graphics::Attribute& attribute, size_t stride, size_t from, bool isPerInstance) {
  const GLuint at = GLuint(attribute.location);
  const bool isNormalised = attribute.type == Graphics::eUnorm8 || attribute.type == Graphics::eSnorm8;
  glEnableVertexAttribArray(at);
  glVertexAttribPointer(at, attribute.count, typeOf(attribute.type), isNormalised, GLsizei(stride),
                        offset(from + attribute.offset));
  glVertexAttribDivisor(at, isPerInstance);
}

void toggle(GLenum what, bool on) {
  if (on)
    glEnable(what);
  else
    glDisable(what);
}

GLbitfield bitsOf(int what) {
  return GLbitfield((what & Graphics::eColourBuffer ? GL_COLOR_BUFFER_BIT : 0) |
                    (what & Graphics::eDepthBuffer ? GL_DEPTH_BUFFER_BIT : 0) |
                    (what & Graphics::eStencilBuffer ? GL_STENCIL_BUFFER_BIT : 0));
}

// Returns 0 after logging the reason if the text does not compile.
GLuint compile(GLenum kind, const std::string& name, const std::string& text) {
  const GLuint shader = glCreateShader(kind);
  const char* start = text.c_str();
  glShaderSource(shader, 1, &start, nullptr);
  glCompileShader(shader);
  GLint succeeded = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &succeeded);
  if (succeeded) return shader;
  char reason[2000] = "";
  glGetShaderInfoLog(shader, sizeof reason, nullptr, reason);
  logError("shader " + name + (kind == GL_VERTEX_SHADER ? " (vertex): " : " (fragment): ") + reason);
  glDeleteShader(shader);
  return 0;
}

}  // namespace

GlesGraphics::GlesGraphics(bool alwaysGpuPath) {
  const std::string name = GetName();
  // alwaysGpuPath leaves m_isSoftware unset even if the name matches.
  for (const char* software : {"llvmpipe", "softpipe", "SwiftShader", "Software"})
    m_isSoftware |= !alwaysGpuPath && name.find(software) != std::string::npos;

  // The shaders write sRGB colours. Where the window's format is sRGB, OpenGL ES would convert them once more.
  if (epoxy_has_gl_extension("GL_EXT_sRGB_write_control")) glDisable(GL_FRAMEBUFFER_SRGB_EXT);
  // Rows are tightly packed. With the default of 4, a mask 5 texels wide would be read as if each
  // row took 8 bytes.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
  glFrontFace(GL_CW);  // clockwise triangles are front faces
  // Apply sends only differences from m_state, so the switches set here must agree with its
  // initial value.
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glEnable(GL_CULL_FACE);
  // Takes effect only while a state with hasDepthBias turns the offset on.
  glPolygonOffset(1.5f, 2);

  // Serves both stand-by textures: as a colour it is opaque white, and as a 16-bit depth it is the
  // farthest value, against which every comparison passes, so nothing is in shadow.
  const uint32_t white = ~0u;
  m_white = MakeTexture({});
  FillTexture(m_white, 0, {0, 0, 1, 1}, &white);
  m_noShadow = MakeTexture({.texels = eDepth});
  FillTexture(m_noShadow, 0, {0, 0, 1, 1}, &white);
  // Bound for draws that name no vertex array.
  glGenVertexArrays(1, &m_emptyVertexArray);
  m_frame = MakeBuffer();
}

std::string GlesGraphics::GetName() const {
  // OpenGL returns null if no context is current.
  const GLubyte* name = glGetString(GL_RENDERER);
  return name ? reinterpret_cast<const char*>(name) : "";
}

// ---- textures ----

void GlesGraphics::Bind(int unit, Id texture) {
  if (m_bound[size_t(unit)] == texture) return;
  m_bound[size_t(unit)] = texture;
  glActiveTexture(GLenum(GL_TEXTURE0 + unit));
  glBindTexture(GL_TEXTURE_2D, texture);
}

// Uploads use a spare texture unit, so that they do not disturb the programs' bindings.
void GlesGraphics::BindForChange(Id texture) {
  Bind(kUnits, texture);
  // Bind returns early if the texture is on the spare unit already, and then another unit may be
  // active. The calls that follow act on the active unit.
  glActiveTexture(GL_TEXTURE0 + kUnits);
}

Graphics::Id GlesGraphics::MakeTexture(const TextureDesc& desc) {
  Id texture = 0;
  glGenTextures(1, &texture);
  // FillTexture looks up the texel format here.
  m_textures[texture] = desc;
  BindForChange(texture);
  // This storage is immutable: size, format and number of levels stay as they are for the
  // texture's life.
  glTexStorage2D(GL_TEXTURE_2D, desc.levels, formatOf(desc.texels).stored, desc.width, desc.height);

  const GLint filter = desc.isSmooth ? GL_LINEAR : GL_NEAREST, wrap = desc.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE;
  // With several levels, the nearest level is chosen and smoothed within; isSmooth then matters
  // only for magnification.
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, desc.levels > 1 ? GL_LINEAR_MIPMAP_NEAREST : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, wrap);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, wrap);
  // Lets a shadow sampler return the result of a depth comparison instead of the depth.
  if (desc.texels == eDepth) glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  // A mask has only a red channel. Shaders see it as white with the mask as alpha, so they can
  // treat it like a colour texture.
  if (desc.texels == eMask) {
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_R, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_G, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_B, GL_ONE);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
  }
  return texture;
}

// `texels` must be in the layout of the texture's own format, without padding between rows.
void GlesGraphics::FillTexture(Id texture, int level, const Area& area, const void* texels) {
  const Format format = formatOf(m_textures[texture].texels);
  BindForChange(texture);
  glTexSubImage2D(GL_TEXTURE_2D, level, area.x, area.y, area.width, area.height, format.given, format.type, texels);
}

void GlesGraphics::GenerateMipmaps(Id texture) {
  BindForChange(texture);
  glGenerateMipmap(GL_TEXTURE_2D);
}

// ---- buffers and vertex arrays ----

Graphics::Id GlesGraphics::MakeBuffer() {
  Id buffer = 0;
  glGenBuffers(1, &buffer);
  return buffer;
}

// Replaces the whole contents, so the size may change from call to call while the id stays valid
// for vertex arrays that use it.
void GlesGraphics::FillBuffer(Id buffer, const void* bytes, size_t size) {
  glBindBuffer(GL_COPY_WRITE_BUFFER, buffer);  // does not affect the bound vertex array
  glBufferData(GL_COPY_WRITE_BUFFER, GLsizeiptr(size), bytes, GL_DYNAMIC_DRAW);
}

Graphics::Id GlesGraphics::MakeVertexArray(const Stream& vertices, Id indices, const Stream& instances) {
  Id id = 0;
  glGenVertexArrays(1, &id);
  glBindVertexArray(id);
  // Keeps the mirror right, as the new array stays bound.
  m_vertexArray = id;
  glBindBuffer(GL_ARRAY_BUFFER, vertices.buffer);
  for (const Attribute& attribute : vertices.attributes) setAttribute(attribute, vertices.stride, 0, false);
  // The index buffer's binding belongs to the vertex array, so it is made while that array is
  // bound.
  if (indices) glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indices);

  VertexArray& vertexArray = m_vertexArrays[id];
  vertexArray.hasIndices = indices != 0;
  vertexArray.instances = instances.buffer;
  vertexArray.stride = instances.stride;
  vertexArray.instanceAttributes.assign(instances.attributes.begin(), instances.attributes.end());
  // No real start, so that the following BindInstances does not take the attributes for already
  // set.
  vertexArray.firstInstance = ~0u;
  BindInstances(vertexArray, 0);
  return id;
}

// OpenGL ES 3.0 cannot start at a later instance, so the attributes are moved instead: instance 10
// with a stride of 64 starts at byte 640. The vertex array must be bound, because it stores the
// result.
void GlesGraphics::BindInstances(VertexArray& vertexArray, uint32_t firstInstance) {
  if (!vertexArray.instances || vertexArray.firstInstance == firstInstance) return;
  vertexArray.firstInstance = firstInstance;
  glBindBuffer(GL_ARRAY_BUFFER, vertexArray.instances);
  for (const Attribute& attribute : vertexArray.instanceAttributes)
    setAttribute(attribute, vertexArray.stride, firstInstance * vertexArray.stride, true);
}

// ---- programs ----

Graphics::Id GlesGraphics::MakeProgram(const std::string& name, const std::string& vertex,
                                       const std::string& fragment) {
  // Compiling loads the shader compiler again, so the countdown to its release starts anew.
  m_drawsUntilRelease = kDrawsUntilRelease;
  // Stands in for an absent fragment shader, for programs that write only depth.
  const std::string nothing = "#version 300 es\nvoid main() {}\n";
  const GLuint first = compile(GL_VERTEX_SHADER, name, vertex);
  const GLuint second = compile(GL_FRAGMENT_SHADER, name, fragment.empty() ? nothing : fragment);
  const GLuint id = glCreateProgram();
  if (first) glAttachShader(id, first);
  if (second) glAttachShader(id, second);
  glLinkProgram(id);
  // Deleting shader 0 has no effect, so a failed one needs no check there.
  for (const GLuint shader : {first, second}) {
    if (shader) glDetachShader(id, shader);  // lets the driver free the compiled shader
    glDeleteShader(shader);
  }
  GLint succeeded = 0;
  glGetProgramiv(id, GL_LINK_STATUS, &succeeded);
  if (!succeeded) {
    char reason[2000] = "";
    glGetProgramInfoLog(id, sizeof reason, nullptr, reason);
    // If a shader failed, compile has already logged the cause.
    if (first && second) logError("shader " + name + ": " + reason);
    glDeleteProgram(id);
    // Draw knows no program 0 and skips it, so a broken shader only loses its own draws.
    return 0;
  }

  // FindUniforms sets the sampler units, which acts on the current program.
  glUseProgram(id);
  m_program = id;
  const GLuint frame = glGetUniformBlockIndex(id, "Frame");
  // Binding point 0 is where SetFrameUniforms puts its buffer. A program that does not use the
  // block has no index for it.
  if (frame != GL_INVALID_INDEX) glUniformBlockBinding(id, frame, 0);
  FindUniforms(id, name);
  return id;
}

// Lists the uniforms of the current program and gives each of its samplers a texture unit.
void GlesGraphics::FindUniforms(Id id, const std::string& name) {
  Program& program = m_programs[id];
  GLint count = 0;
  glGetProgramiv(id, GL_ACTIVE_UNIFORMS, &count);
  for (GLint i = 0; i < count; i++) {
    char text[200] = "";
    GLint size = 0;
    GLenum type = 0;
    glGetActiveUniform(id, GLuint(i), sizeof text, nullptr, &size, &type, text);
    const GLint location = glGetUniformLocation(id, text);
    if (location < 0) continue;  // a member of the uniform block
    std::string input = text;
    // OpenGL lists an array as "name[0]", whereas callers give just the name.
    if (const size_t bracket = input.find('['); bracket != std::string::npos) input.resize(bracket);
    if (type == GL_SAMPLER_2D || type == GL_SAMPLER_2D_SHADOW) {
      // Unit kUnits itself is reserved for uploads.
      if (program.samplers.size() == kUnits) {
        logError("shader " + name + " reads too many textures");
        return;
      }
      // The n-th sampler reads unit n, and BindTextures relies on this order.
      glUniform1i(location, GLint(program.samplers.size()));
      program.samplers.push_back({input, type == GL_SAMPLER_2D_SHADOW});
    } else {
      // The remembered numbers start empty, so the first SetUniforms sends a value in any case.
      program.inputs.push_back({input, location, size, type, {}});
    }
  }
}

void GlesGraphics::SetFrameUniforms(const void* bytes, size_t size) {
  FillBuffer(m_frame, bytes, size);
  glBindBufferBase(GL_UNIFORM_BUFFER, 0, m_frame);
}

// A global texture serves samplers of that name for which a draw call supplies nothing. Setting it
// to 0 has the same effect as having none.
void GlesGraphics::SetGlobalTexture(const std::string& name, Id texture) {
  const auto known = std::find_if(m_globalTextures.begin(), m_globalTextures.end(),
                                  [&](auto& global) { return global.first == name; });
  if (known == m_globalTextures.end())
    m_globalTextures.emplace_back(name, texture);
  else
    known->second = texture;
}

// ---- targets ----

Graphics::Id GlesGraphics::MakeTarget(const TargetDesc& desc) {
  Id id = 0;
  glGenFramebuffers(1, &id);
  glBindFramebuffer(GL_FRAMEBUFFER, id);
  // Remembers only the renderbuffers made here. Textures passed in `desc` still belong to the
  // caller.
  Target& target = m_targets[id];
  const auto add = [&](GLenum attachment, GLenum format) {
    Id buffer = 0;
    glGenRenderbuffers(1, &buffer);
    glBindRenderbuffer(GL_RENDERBUFFER, buffer);
    if (desc.samples > 1)
      glRenderbufferStorageMultisample(GL_RENDERBUFFER, desc.samples, format, desc.width, desc.height);
    else
      glRenderbufferStorage(GL_RENDERBUFFER, format, desc.width, desc.height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, attachment, GL_RENDERBUFFER, buffer);
    target.buffers.push_back(buffer);
  };
  // A given texture takes precedence over a buffer of the target's own, for colour and depth
  // alike.
  if (desc.colour)
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, desc.colour, 0);
  else if (desc.hasColour)
    add(GL_COLOR_ATTACHMENT0, GL_RGBA8);
  if (desc.depth)
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, desc.depth, 0);
  else if (desc.hasDepth)
    add(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8);
  // Tells OpenGL that a target for depth alone receives no colours.
  if (!desc.colour && !desc.hasColour) {
    const GLenum none = GL_NONE;
    glDrawBuffers(1, &none);
  }
  // An incomplete target is only reported; its id is returned all the same.
  if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
    logError("the GPU cannot draw into a target of " + std::to_string(desc.width) + "x" + std::to_string(desc.height));
  return id;
}

// Target 0 is the default framebuffer.
void GlesGraphics::SetTarget(Id target, const Area& area) {
  glBindFramebuffer(GL_FRAMEBUFFER, target);
  glViewport(area.x, area.y, area.width, area.height);
}

void GlesGraphics::Clear(int what, const Colour& colour, const Area& scissor) {
  // Starts from the current state, so that only the depth mask may have to change. The next Draw
  // applies its own state again.
  State state = m_state;
  if (what & eDepthBuffer) state.writesDepth = true;  // glClear respects the depth mask
  Apply(state);
  // glClear obeys the scissor but not the viewport. An empty area clears the whole target.
  SetScissor(scissor);
  glClearColor(colour.r, colour.g, colour.b, colour.a);
  glClear(bitsOf(what));
}

void GlesGraphics::CopyTarget(Id from, Id to, int width, int height, int what) {
  // A scissor left from the last draw would clip the copy.
  SetScissor({});
  glBindFramebuffer(GL_READ_FRAMEBUFFER, from);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, to);
  // Reading a multisampled target joins its samples. Depth and stencil can only be copied with
  // GL_NEAREST.
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, bitsOf(what), GL_NEAREST);
  // Binds `to` for reading as well as drawing, so that later calls find one target for both.
  glBindFramebuffer(GL_FRAMEBUFFER, to);
}

void GlesGraphics::CopyToTexture(Id fromTarget, const Area& area, Id texture, int x, int y) {
  glBindFramebuffer(GL_FRAMEBUFFER, fromTarget);
  BindForChange(texture);
  glCopyTexSubImage2D(GL_TEXTURE_2D, 0, x, y, area.x, area.y, area.width, area.height);
}

// Waits until the GPU has finished the picture. `pixels` needs room for width times height values,
// and the bottom row comes first.
void GlesGraphics::ReadPixels(Id target, const Area& area, uint32_t* pixels) {
  glBindFramebuffer(GL_FRAMEBUFFER, target);
  glReadPixels(area.x, area.y, area.width, area.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
}

// ---- drawing ----

void GlesGraphics::Apply(const State& state) {
  // Most of the saving lies here, as successive draws often share their state.
  if (state == m_state) return;
  if (state.blend != m_state.blend) {
    toggle(GL_BLEND, state.blend != eOpaque);
    switch (state.blend) {
      case eOpaque:
        break;
      case eMix:
        // Alpha gets a factor of its own, so that it accumulates as coverage: .5 over .5 gives
        // .75, where the colour's factors would give .5.
        glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
      case eAdd:
        glBlendFunc(GL_SRC_ALPHA, GL_ONE);
        break;
      case eMultiply:
        glBlendFunc(GL_ZERO, GL_SRC_COLOR);
        break;
      case eScreen:
        // Brightens without exceeding 1: .5 on .5 gives .5 * (1 - .5) + .5 = .75.
        glBlendFunc(GL_ONE_MINUS_DST_COLOR, GL_ONE);
        break;
      case ePremultiplied:
        // The colour already contains its alpha, so it is not multiplied again.
        glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
        break;
    }
  }
  // OpenGL writes depth only while the depth test is enabled.
  const bool needsTest = state.testsDepth || state.writesDepth;
  if (needsTest != (m_state.testsDepth || m_state.writesDepth)) toggle(GL_DEPTH_TEST, needsTest);
  // With GL_ALWAYS, a state that writes depth without testing it passes everywhere although the
  // test is enabled.
  if (state.testsDepth != m_state.testsDepth) glDepthFunc(state.testsDepth ? GL_LEQUAL : GL_ALWAYS);
  if (state.writesDepth != m_state.writesDepth) glDepthMask(state.writesDepth);
  if (state.isTwoSided != m_state.isTwoSided) toggle(GL_CULL_FACE, !state.isTwoSided);
  if (state.hasDepthBias != m_state.hasDepthBias) toggle(GL_POLYGON_OFFSET_FILL, state.hasDepthBias);
  if (state.usesStencil != m_state.usesStencil) {
    toggle(GL_STENCIL_TEST, state.usesStencil);
    // Draws only where the stencil is still 0 and then raises it, so overlapping triangles touch a
    // pixel once until the stencil is cleared.
    glStencilFunc(GL_EQUAL, 0, 255);
    glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
  }
  m_state = state;
}

// A width of 0 means no scissor, and the rectangle set earlier then stays without effect.
void GlesGraphics::SetScissor(const Area& scissor) {
  const bool hasScissor = scissor.width > 0;
  if (hasScissor != m_hasScissor) toggle(GL_SCISSOR_TEST, hasScissor);
  m_hasScissor = hasScissor;
  if (hasScissor) glScissor(scissor.x, scissor.y, scissor.width, scissor.height);
}

// The program must be current. Values are compared with those last sent to it, which OpenGL keeps
// per program, so unchanged ones cost no call.
void GlesGraphics::SetUniforms(Program& program, std::span<const Uniform> values) {
  // A uniform that the call does not mention is set to zeros, so that it does not keep the value
  // of an earlier draw. Sixteen are enough for a matrix.
  static const std::vector<float> nothing(16);
  for (Input& input : program.inputs) {
    const auto value = std::find_if(values.begin(), values.end(), [&](auto& v) { return v.name == input.name; });
    const float* numbers = value != values.end() ? value->numbers : nothing.data();
    const size_t count = value != values.end() ? size_t(value->count) : nothing.size();
    if (input.numbers.size() == count && std::equal(numbers, numbers + count, input.numbers.begin())) continue;
    input.numbers.assign(numbers, numbers + count);
    // Never sends more elements than the shader declares or the numbers fill: the 16 zeros make 5
    // whole vec3, of which a single vec3 takes 1.
    const auto items = [&](size_t width) { return std::min(input.size, GLsizei(count / width)); };
    switch (input.type) {
      case GL_FLOAT:
        glUniform1fv(input.location, items(1), numbers);
        break;
      case GL_FLOAT_VEC2:
        glUniform2fv(input.location, items(2), numbers);
        break;
      case GL_FLOAT_VEC3:
        glUniform3fv(input.location, items(3), numbers);
        break;
      case GL_FLOAT_VEC4:
        glUniform4fv(input.location, items(4), numbers);
        break;
      case GL_FLOAT_MAT4:
        glUniformMatrix4fv(input.location, items(16), GL_FALSE, numbers);
        break;
      default:
        break;
    }
  }
}

// Looks for each sampler's name in the call, then among the global textures, and falls back to
// plain white or to no shadow. In the call the last entry of a name wins.
void GlesGraphics::BindTextures(const Program& program, std::span<const NamedTexture> textures) {
  for (size_t unit = 0; unit < program.samplers.size(); unit++) {
    const Sampler& sampler = program.samplers[unit];
    Id texture = 0;
    for (const NamedTexture& named : textures)
      if (named.name == sampler.name) texture = named.texture;
    for (size_t i = 0; !texture && i < m_globalTextures.size(); i++)
      if (m_globalTextures[i].first == sampler.name) texture = m_globalTextures[i].second;
    if (!texture) texture = sampler.isShadow ? m_noShadow : m_white;
    Bind(int(unit), texture);
  }
}

void GlesGraphics::Draw(const DrawCall& call) {
  const auto program = m_programs.find(call.program);
  // Covers programs that failed to build as well as empty draws.
  if (program == m_programs.end() || !call.count || !call.instances) return;
  if (m_program != call.program) {
    glUseProgram(call.program);
    m_program = call.program;
  }
  SetUniforms(program->second, call.values);
  BindTextures(program->second, call.textures);
  Apply(call.state);

  const Id array = call.vertexArray ? call.vertexArray : m_emptyVertexArray;
  if (m_vertexArray != array) {
    glBindVertexArray(array);
    m_vertexArray = array;
  }
  VertexArray* vertexArray = call.vertexArray ? &m_vertexArrays[call.vertexArray] : nullptr;
  // Must come after the vertex array is bound, since it changes the attributes of the bound one.
  if (vertexArray) BindInstances(*vertexArray, call.firstInstance);

  SetScissor(call.scissor);

  const GLenum mode = call.isStrip ? GL_TRIANGLE_STRIP : GL_TRIANGLES;
  // `first` counts indices, while OpenGL wants bytes: index 6 is at byte 24.
  if (vertexArray && vertexArray->hasIndices)
    glDrawElementsInstanced(mode, GLsizei(call.count), GL_UNSIGNED_INT, offset(call.first * sizeof(uint32_t)),
                            GLsizei(call.instances));
  else
    glDrawArraysInstanced(mode, GLint(call.first), GLsizei(call.count), GLsizei(call.instances));
  // Instances count in full, because each one's vertices are transformed separately.
  m_queuedVertices += size_t(call.count) * call.instances;
  if (m_isSoftware && m_queuedVertices > kMaxQueuedVertices) FlushQueuedVertices();
  // The driver keeps 7 MB of built-in functions for its shader compiler, which can load them again within 5 ms.
  if (m_drawsUntilRelease > 0 && --m_drawsUntilRelease == 0) glReleaseShaderCompiler();
}

// A software rasteriser queues triangles, at half a kilobyte each, until it is flushed. Flushing regularly lets its
// worker threads rasterise one batch while this thread transforms the next. The fence limits the queue to two batches.
void GlesGraphics::FlushQueuedVertices() {
  // Stores the fence of this batch and takes out that of the one before.
  const GLsync before = std::exchange(m_fence, glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0));
  // Hands over the new batch before waiting for the old one, so that the worker threads do not run
  // dry.
  glFlush();
  m_queuedVertices = 0;
  // The first flush has no predecessor to wait for.
  if (!before) return;
  // Needs no flush flag, since the glFlush of the previous call has already sent this fence.
  glClientWaitSync(before, 0, GL_TIMEOUT_IGNORED);
  glDeleteSync(before);
}

// OpenGL may give a freed id to a new object. The mirrors must forget it, or the new object would
// seem to be bound already and never be bound.
void GlesGraphics::Free(Kind kind, Id id) {
  switch (kind) {
    case eTexture:
      for (Id& bound : m_bound)
        if (bound == id) bound = 0;
      // Samplers of this name fall back to the plain textures until a new one is set.
      for (auto& global : m_globalTextures)
        if (global.second == id) global.second = 0;
      m_textures.erase(id);
      glDeleteTextures(1, &id);
      break;
    case eBuffer:
      glDeleteBuffers(1, &id);
      break;
    case eVertexArray:
      if (m_vertexArray == id) m_vertexArray = 0;
      m_vertexArrays.erase(id);
      glDeleteVertexArrays(1, &id);
      break;
    case eProgram:
      if (m_program == id) m_program = 0;
      m_programs.erase(id);
      glDeleteProgram(id);
      break;
    case eTarget:
      // Frees the renderbuffers that MakeTarget created; attached textures are left to their
      // owner.
      for (const Id buffer : m_targets[id].buffers) glDeleteRenderbuffers(1, &buffer);
      m_targets.erase(id);
      glDeleteFramebuffers(1, &id);
      break;
  }
}
