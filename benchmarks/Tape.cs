/*
 * Captures the driver calls of one frame and repeats them, so that the cost of drawing can be
 * timed without the game's work. Code that calls Rlgl or DriverQueue reaches the classes here,
 * which carry out the call at once and, for the commands that a replay needs, also pass it to
 * Tape.Note. Tape.Record switches noting on for a single frame, and Tape.Play then runs the kept
 * list in the same order. Replayed calls go straight to the driver and are not noted again. The
 * tape holds handles, not the resources behind them, so these must still exist when it is played.
 */
using System.Numerics;
using System.Runtime.InteropServices;
using Raylib_cs;
using Driver = Raylib_cs.Rlgl;

namespace Vandor.Engine.Window;

/// <summary>Records all calls to the graphics driver in one frame, so that they can be repeated without any other work.</summary>
static class Tape
{
    /// <summary>
    /// The base without a type parameter lets one list hold calls whose arguments have different
    /// types.
    /// </summary>
    abstract class Call
    {
        public abstract void Run();
    }

    /// <summary>
    /// Keeps the arguments as a typed value next to a function that takes them, so a value type
    /// such as a tuple needs no boxing of its own.
    /// </summary>
    sealed class Call<T>(T what, Action<T> how) : Call
    {
        public override void Run() => how(what);
    }

    /// <summary>
    /// Holds the last recorded frame until Record is called again, so Play can run any number of
    /// times. Nothing locks it: the driver calls of a recorded frame must come from one thread.
    /// </summary>
    static readonly List<Call> Calls = [];
    /// <summary>
    /// True only during the frame that Record runs. Callers that would have to copy memory for a
    /// note test it first.
    /// </summary>
    public static bool Runs { get; private set; }

    /// <summary>
    /// Does nothing outside a recording, so live frames pay only for the test of the flag.
    /// </summary>
    public static void Note<T>(T what, Action<T> how)
    {
        if (Runs)
            Calls.Add(new Call<T>(what, how));
    }

    /// <summary>
    /// The frame is really drawn while it is being recorded. Returns the number of noted calls,
    /// which leaves out those that Rlgl only forwards.
    /// </summary>
    public static int Record(Action frame)
    {
        Calls.Clear();
        Runs = true;
        frame();
        Runs = false;
        return Calls.Count;
    }

    public static void Play()
    {
        // Beginning and ending the drawing don't go through Rlgl and so aren't on the tape; Play
        // has to add them around it. EndDrawing also presents the image, as for a real frame.
        Raylib.BeginDrawing();
        foreach (var call in Calls)
            call.Run();
        Raylib.EndDrawing();
    }
}

/// <summary>Replaces the window's class of the same name in this build, to record its calls.</summary>
static partial class DriverQueue
{
    [LibraryImport("libGL.so.1")]
    private static partial void glFlush();

    public static void Begin()
    {
        glFlush();
        // Note needs some value to hand over; the 0 is ignored.
        Tape.Note(0, static _ => glFlush());
    }
}

/// <summary>Replaces the drawing library's class of the same name in this build, to record its calls.</summary>
static unsafe class Rlgl
{
    /// <summary>
    /// The functions from here to UnloadVertexBuffer only forward. They query, create, fill, set up
    /// or free things, and a replay relies on the result that the live call left behind.
    /// </summary>
    public static GlVersion GetVersion() => Driver.GetVersion();

    /// <summary>
    /// What the drawing library's own batch draws here is not on the tape.
    /// </summary>
    public static void DrawRenderBatchActive() => Driver.DrawRenderBatchActive();

    public static uint GetShaderIdDefault() => Driver.GetShaderIdDefault();

    public static int GetLocationUniform(uint shader, sbyte* name) => Driver.GetLocationUniform(shader, name);

    public static uint LoadShaderCode(sbyte* vertex, sbyte* fragment) => Driver.LoadShaderCode(vertex, fragment);

    public static uint LoadFramebuffer() => Driver.LoadFramebuffer();

    public static void FramebufferAttach(
        uint frame,
        uint texture,
        FramebufferAttachType part,
        FramebufferAttachTextureType kind,
        int level
    ) => Driver.FramebufferAttach(frame, texture, part, kind, level);

    public static CBool FramebufferComplete(uint frame) => Driver.FramebufferComplete(frame);

    public static uint LoadTexture(void* pixels, int width, int height, PixelFormat format, int levels) =>
        Driver.LoadTexture(pixels, width, height, format, levels);

    public static uint LoadTextureDepth(int width, int height, CBool buffer) => Driver.LoadTextureDepth(width, height, buffer);

    public static void TextureParameters(uint texture, int name, int value) => Driver.TextureParameters(texture, name, value);

    public static void GenTextureMipmaps(uint texture, int width, int height, PixelFormat format, int* levels) =>
        Driver.GenTextureMipmaps(texture, width, height, format, levels);

    /// <summary>
    /// Since uploads aren't repeated, a replay draws with whatever the texture contains at that
    /// time.
    /// </summary>
    public static void UpdateTexture(uint texture, int x, int y, int width, int height, PixelFormat format, void* pixels) =>
        Driver.UpdateTexture(texture, x, y, width, height, format, pixels);

    /// <summary>
    /// Freeing must not be noted: a replay would delete handles that other calls on the tape still
    /// use.
    /// </summary>
    public static void UnloadFramebuffer(uint frame) => Driver.UnloadFramebuffer(frame);

    public static void UnloadTexture(uint texture) => Driver.UnloadTexture(texture);

    public static uint LoadVertexArray() => Driver.LoadVertexArray();

    public static uint LoadVertexBuffer(void* data, int size, CBool moves) => Driver.LoadVertexBuffer(data, size, moves);

    public static uint LoadVertexBufferElement(void* data, int size, CBool moves) => Driver.LoadVertexBufferElement(data, size, moves);

    /// <summary>
    /// The vertex array remembers this layout, so a replay only needs to enable the array again.
    /// </summary>
    public static void SetVertexAttribute(uint place, int parts, int type, CBool normalized, int stride, int offset) =>
        Driver.SetVertexAttribute(place, parts, type, normalized, stride, offset);

    public static void EnableVertexAttribute(uint place) => Driver.EnableVertexAttribute(place);

    public static void EnableVertexBufferElement(uint buffer) => Driver.EnableVertexBufferElement(buffer);

    public static void UnloadVertexArray(uint array) => Driver.UnloadVertexArray(array);

    public static void UnloadVertexBuffer(uint buffer) => Driver.UnloadVertexBuffer(buffer);

    /// <summary>
    /// The delegate itself is the noted value, which lets a static lambda run it later without
    /// capturing anything.
    /// </summary>
    static void Do(Action call)
    {
        call();
        Tape.Note(call, static call => call());
    }

    /// <summary>
    /// Runs the call, then notes its arguments by value. The lambdas passed in are static and get
    /// everything through the parameter, so they create no closure for each call. Several arguments
    /// travel as one tuple. A pointer can't be part of it, as pointers aren't allowed as type
    /// arguments.
    /// </summary>
    static void Do<T>(T what, Action<T> call)
    {
        call(what);
        Tape.Note(what, call);
    }

    public static void EnableShader(uint shader) => Do(shader, static shader => Driver.EnableShader(shader));

    public static void DisableShader() => Do(static () => Driver.DisableShader());

    public static void ActiveTextureSlot(int slot) => Do(slot, static slot => Driver.ActiveTextureSlot(slot));

    public static void EnableTexture(uint texture) => Do(texture, static texture => Driver.EnableTexture(texture));

    public static void EnableFramebuffer(uint frame) => Do(frame, static frame => Driver.EnableFramebuffer(frame));

    public static void DisableFramebuffer() => Do(static () => Driver.DisableFramebuffer());

    public static void Viewport(int x, int y, int width, int height) =>
        Do((x, y, width, height), static to => Driver.Viewport(to.x, to.y, to.width, to.height));

    public static void ClearColor(byte r, byte g, byte b, byte a) =>
        Do((r, g, b, a), static to => Driver.ClearColor(to.r, to.g, to.b, to.a));

    public static void ClearScreenBuffers() => Do(static () => Driver.ClearScreenBuffers());

    public static void ColorMask(bool r, bool g, bool b, bool a) => Do((r, g, b, a), static to => Driver.ColorMask(to.r, to.g, to.b, to.a));

    public static void EnableBackfaceCulling() => Do(static () => Driver.EnableBackfaceCulling());

    public static void DisableBackfaceCulling() => Do(static () => Driver.DisableBackfaceCulling());

    public static void SetCullFace(int face) => Do(face, static face => Driver.SetCullFace(face));

    public static void EnableColorBlend() => Do(static () => Driver.EnableColorBlend());

    public static void DisableColorBlend() => Do(static () => Driver.DisableColorBlend());

    public static void SetBlendMode(BlendMode mode) => Do(mode, static mode => Driver.SetBlendMode(mode));

    public static void EnableScissorTest() => Do(static () => Driver.EnableScissorTest());

    public static void DisableScissorTest() => Do(static () => Driver.DisableScissorTest());

    public static void Scissor(int x, int y, int width, int height) =>
        Do((x, y, width, height), static to => Driver.Scissor(to.x, to.y, to.width, to.height));

    public static void EnableDepthMask() => Do(static () => Driver.EnableDepthMask());

    public static void DisableDepthMask() => Do(static () => Driver.DisableDepthMask());

    public static void EnableDepthTest() => Do(static () => Driver.EnableDepthTest());

    public static void DisableDepthTest() => Do(static () => Driver.DisableDepthTest());

    public static void EnableVertexArray(uint array) => Do(array, static array => Driver.EnableVertexArray(array));

    public static void DisableVertexArray() => Do(static () => Driver.DisableVertexArray());

    public static void DrawVertexArray(int first, int count) =>
        Do((first, count), static what => Driver.DrawVertexArray(what.first, what.count));

    /// <summary>
    /// The pointer is dropped and null is passed, live as well as in the replay. The indices are
    /// therefore read from the bound element buffer, beginning at first.
    /// </summary>
    public static void DrawVertexArrayElements(int first, int count, void* _) =>
        Do((first, count), static what => Driver.DrawVertexArrayElements(what.first, what.count, null));

    public static void SetUniformMatrix(int place, Matrix4x4 value) =>
        Do((place, value), static what => Driver.SetUniformMatrix(what.place, what.value));

    /// <summary>
    /// Value points to memory of the caller that may have changed or gone by the time of the
    /// replay, so the tape gets its own copy.
    /// </summary>
    public static void SetUniform(int place, void* value, int type, int count)
    {
        // Number of four-byte parts in one element; types other than these three vectors count as
        // one. A Vec3 with a count of 2 gives 6 floats, or 24 bytes. Integers are copied as floats
        // too, which keeps their bits.
        var size = (ShaderUniformDataType)type switch
        {
            ShaderUniformDataType.Vec2 => 2,
            ShaderUniformDataType.Vec3 => 3,
            ShaderUniformDataType.Vec4 => 4,
            _ => 1,
        };
        Driver.SetUniform(place, value, type, count);
        // Without this test, each live call would allocate an array even when nothing is recorded.
        if (Tape.Runs)
            Tape.Note(
                (place, new ReadOnlySpan<float>(value, size * count).ToArray(), type, count),
                static what =>
                {
                    // The array must be pinned while the driver reads it, or the garbage collector
                    // could move it.
                    fixed (float* value = what.Item2)
                        Driver.SetUniform(what.place, value, what.type, what.count);
                }
            );
    }

    /// <summary>
    /// Size and offset are in bytes. As in SetUniform, the data is copied only for a recording; the
    /// replay takes the size from the copy's length and uploads the same bytes each time, so its
    /// cost includes the transfer.
    /// </summary>
    public static void UpdateVertexBuffer(uint buffer, void* data, int size, int offset)
    {
        Driver.UpdateVertexBuffer(buffer, data, size, offset);
        if (Tape.Runs)
            Tape.Note(
                (buffer, new ReadOnlySpan<byte>(data, size).ToArray(), offset),
                static what =>
                {
                    fixed (byte* data = what.Item2)
                        Driver.UpdateVertexBuffer(what.buffer, data, what.Item2.Length, what.offset);
                }
            );
    }

    /// <summary>
    /// Works like UpdateVertexBuffer, but for the buffer with the indices.
    /// </summary>
    public static void UpdateVertexBufferElements(uint buffer, void* data, int size, int offset)
    {
        Driver.UpdateVertexBufferElements(buffer, data, size, offset);
        if (Tape.Runs)
            Tape.Note(
                (buffer, new ReadOnlySpan<byte>(data, size).ToArray(), offset),
                static what =>
                {
                    fixed (byte* data = what.Item2)
                        Driver.UpdateVertexBufferElements(what.buffer, data, what.Item2.Length, what.offset);
                }
            );
    }
}
