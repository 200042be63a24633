using System.Numerics;
using Engine.Drawing;
using Engine.Loop;

namespace Core.Gameplay;

/// <summary>Whirls dust up when a wagon sets off, or sand where it stands in sand.</summary>
public sealed class WagonDust : Component
{
    /// <summary>A wagon that moves less than this in a frame counts as standing.</summary>
    const float StartDistance = 0.0001f;

    [Authored] ParticleSystem[] m_dustGoingRight = [];
    [Authored] ParticleSystem[] m_dustGoingLeft = [];
    [Authored] ParticleSystem[] m_sandDustGoingRight = [];
    [Authored] ParticleSystem[] m_sandDustGoingLeft = [];

    /// <summary>Seconds that the last dust has to settle.</summary>
    [Authored] float m_deactivateDelay = 0.55f;

    /// <summary>The systems that are playing or settling; empty while there is no dust.</summary>
    ParticleSystem[] m_playing = [];

    /// <summary>The authored positions of the sand systems, used outside sand.</summary>
    Vector3[] m_sandRightBase = [];

    Vector3[] m_sandLeftBase = [];

    /// <summary>The wagon has been seen standing, so its next movement counts as setting off.</summary>
    bool m_armed;

    bool m_isEmitting;
    Vector3 m_direction;
    Vector3 m_lastPosition;
    float m_stopTimer;

    public override void OnCreate()
    {
        m_sandRightBase = Array.ConvertAll(m_sandDustGoingRight, static dust => dust.Owner.LocalPosition);
        m_sandLeftBase = Array.ConvertAll(m_sandDustGoingLeft, static dust => dust.Owner.LocalPosition);
    }

    public override void OnEnable()
    {
        m_lastPosition = Owner.Position;
        m_armed = false;
    }

    public override void OnDisable()
    {
        EndDust();
        m_isEmitting = false;
    }

    public override void OnLateUpdate()
    {
        var way = (Owner.Position - m_lastPosition) with { Y = 0 };
        m_lastPosition = Owner.Position;
        if (way.LengthSquared() > WagonWheels.TeleportDistance) way = default;
        if (m_isEmitting)
        {
            if (Vector3.Dot(way, m_direction) <= 0) StopEmitting();
        }
        else if (m_playing.Length > 0)
        {
            m_stopTimer += Time.Delta;
            if (m_stopTimer >= m_deactivateDelay) EndDust();
        }
        else if (way.Length() <= StartDistance) m_armed = true;
        else if (m_armed) SetOff(Vector3.Normalize(way));
    }

    void SetOff(Vector3 direction)
    {
        m_armed = false;
        m_isEmitting = true;
        m_direction = direction;
        bool goesRight = Vector3.Dot(direction, ScreenRight()) >= 0;
        if (SandTerrain.Active == null) m_playing = goesRight ? m_dustGoingRight : m_dustGoingLeft;
        else
        {
            m_playing = goesRight ? m_sandDustGoingRight : m_sandDustGoingLeft;
            LiftOntoSand(m_playing, goesRight ? m_sandRightBase : m_sandLeftBase);
        }

        foreach (var dust in m_playing)
        {
            dust.Owner.SetActive(true);
            dust.Play();
        }
    }

    void StopEmitting()
    {
        foreach (var dust in m_playing) dust.Stop();
        m_isEmitting = false;
        m_stopTimer = 0;
    }

    void EndDust()
    {
        foreach (var dust in m_playing)
        {
            if (dust != null) dust.Owner.SetActive(false);
        }

        m_playing = [];
    }

    /// <summary>The wagon stands a little in the sand; its dust begins on top.</summary>
    static void LiftOntoSand(ParticleSystem[] systems, Vector3[] places)
    {
        var lift = new Vector3(0, float.IsNaN(SandTerrain.LevelFloor) ? 0 : MultiStageSettings.Current.WagonSandDip, 0);
        for (int i = 0; i < systems.Length; i++)
        {
            var node = systems[i].Owner;
            node.LocalPosition = places[i] + (node.Parent != null ? node.Parent.VectorToLocal(lift) : lift);
        }
    }

    static Vector3 ScreenRight()
    {
        var right = Camera.Main != null ? Camera.Main.Owner.Right with { Y = 0 } : Vector3.UnitX;
        return right.LengthSquared() > 1e-6f ? Vector3.Normalize(right) : Vector3.UnitX;
    }
}
