using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>The ball in the cannon, and all that were ever loaded in this level.</summary>
sealed class LoadedBalls(BallController cannon)
{
    readonly List<SceneObject> m_created = [];

    /// <summary>The loaded ball follows the barrel.</summary>
    bool m_isInMuzzle;

    /// <summary>The ball that is shot next.</summary>
    public SceneObject? Current { get; private set; }

    public Rigidbody? CurrentBody { get; private set; }

    public bool AnyInPlay => m_created.Exists(static ball => ball != null && ball.TryGet(out Ball? shot) && shot.IsInPlay);

    public void Load(SceneObject template, Vector3? position = null, Quaternion? rotation = null)
    {
        var ball = Create(template, position ?? cannon.MuzzlePosition, rotation ?? Quaternion.Identity);
        (Current, CurrentBody, m_isInMuzzle) = (ball, ball.Get<Rigidbody>(), position == null);
    }

    public SceneObject Create(SceneObject template, Vector3 position, Quaternion rotation)
    {
        var ball = template.Clone(position, rotation);
        if (cannon.Owner.Scene is { } scene && ball.Scene != scene) Scenes.Move(ball, scene);
        if (ball.TryGet<Rigidbody>(out var body))
        {
            body.IsKinematic = true;
            body.UsesGravity = false;
        }

        if (cannon.BallColliderRadius > 0 && ball.TryGet<SphereCollider>(out var sphere))
            sphere.Radius = cannon.BallColliderRadius;
        m_created.Add(ball);
        return ball;
    }

    public void KeepInMuzzle()
    {
        if (Current != null && m_isInMuzzle) Current.Position = cannon.MuzzlePosition;
    }

    public void Show(bool isShown)
    {
        if (Current != null && Current.ActiveSelf != isShown) Current.SetActive(isShown);
    }

    /// <summary>The ball was shot: it goes its own way.</summary>
    public void Release() => (Current, CurrentBody) = (null, null);

    /// <summary>Takes the loaded ball away.</summary>
    public void Drop()
    {
        if (Current != null)
        {
            m_created.Remove(Current);
            Destroy(Current);
        }

        Release();
    }

    public void DestroyAll()
    {
        foreach (var ball in m_created) Destroy(ball);
        m_created.Clear();
        Release();
    }

    /// <summary>Also removes the ball from physics at once.</summary>
    static void Destroy(SceneObject? ball)
    {
        if (ball == null) return;
        ball.SetActive(false);
        ball.Destroy();
    }
}
