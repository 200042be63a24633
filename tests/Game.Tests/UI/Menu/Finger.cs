using System.Numerics;
using Engine.Input;
using Engine.Loop;

namespace Game.Tests.UI;

/// <summary>A finger on the screen, in pixels from the lower left. Each step runs its frames.</summary>
sealed class Finger
{
    Vector2 m_position;

    Finger(Vector2 position) => Report(InputKind.TouchBegan, position);

    public static Finger Press(float x, float y) => new(new Vector2(x, y));

    public Finger Move(float x, float y, int frames)
    {
        for (int i = 0; i < frames; i++) Report(InputKind.TouchMoved, m_position + new Vector2(x, y) / frames);
        return this;
    }

    public Finger Rest(int frames)
    {
        for (int i = 0; i < frames; i++) FrameLoop.RunFrame(1 / 60.0);
        return this;
    }

    public void Lift() => Report(InputKind.TouchEnded, m_position);

    void Report(InputKind kind, Vector2 position)
    {
        PlayerInput.Report(new InputEvent(kind, Position: m_position = position));
        Rest(1);
    }
}
