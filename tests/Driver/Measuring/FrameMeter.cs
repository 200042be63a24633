using Core.Gameplay;
using Engine.Drawing;
using Engine.Loop;
using Silk.NET.OpenGL;

namespace Driver;

/// <summary>Counts the work of the game's frames, in units that are the same on a busy machine as on an idle one.</summary>
sealed class FrameMeter
{
    static FrameMeter? s_current;

    readonly GraphicsDevice m_device = GraphicsDevice.Current!;
    readonly uint m_triangleQuery = GraphicsDevice.Current!.Gl.GenQuery();
    readonly (double Clock, double Physics, int Frame) m_start = (Time.SinceStart, Time.PhysicsNow, Time.Frame);
    long m_bytes, m_mostCalls, m_mostTriangles;
    int m_pictures, m_mostAwake;

    [Command("measure", "from here on, for the topic \"frames\"")]
    static void Begin(Session session)
    {
        if (s_current == null)
        {
            FrameLoop.Add(FrameStep.PostedWork, int.MinValue, static () => s_current!.BeginFrame());
            FrameLoop.Add(FrameStep.Drawing, int.MinValue, static () => s_current!.BeginPicture());
            FrameLoop.Add(FrameStep.Drawing, GameWindow.PresentOrder - 1, static () => s_current!.EndPicture());
            FrameLoop.Add(FrameStep.FrameEnd, int.MaxValue, static () => s_current!.EndFrame());
        }

        s_current = new FrameMeter();
    }

    [Topic("frames",
        "since \"measure\": bytes a frame; most awakeToys, drawCalls and triangles; pictures and simulated seconds a second",
        OnRequest = true)]
    static object Figures() => s_current?.Read() ?? throw new ScriptException("\"measure\" has to come first.");

    object Read()
    {
        double seconds = Time.SinceStart - m_start.Clock;
        return new
        {
            Bytes = m_bytes / (Time.Frame - m_start.Frame),
            AwakeToys = m_mostAwake,
            DrawCalls = m_mostCalls,
            Triangles = m_mostTriangles,
            Pictures = Math.Round(m_pictures / seconds, 1),
            Simulated = Math.Round((Time.PhysicsNow - m_start.Physics) / seconds, 2),
        };
    }

    void BeginFrame() => m_bytes -= GC.GetAllocatedBytesForCurrentThread();

    void BeginPicture()
    {
        m_device.DrawCalls = 0;
        m_device.Gl.BeginQuery(QueryTarget.PrimitivesGenerated, m_triangleQuery);
    }

    void EndPicture()
    {
        m_device.Gl.EndQuery(QueryTarget.PrimitivesGenerated);
        m_device.Gl.GetQueryObject(m_triangleQuery, QueryObjectParameterName.Result, out uint triangles);
        (m_mostCalls, m_mostTriangles) = (Math.Max(m_mostCalls, m_device.DrawCalls), Math.Max(m_mostTriangles, triangles));
        m_pictures++;
    }

    void EndFrame()
    {
        m_bytes += GC.GetAllocatedBytesForCurrentThread();
        m_mostAwake = Math.Max(m_mostAwake, Obstacle.Alive.Count(toy => toy.Body != null && !toy.Body.IsSleeping));
    }
}
