using System.Numerics;
using Engine.Dynamics;

namespace Core.Gameplay;

/// <summary>Looks ahead at what swings on a rope.</summary>
static class Pendulum
{
    /// <summary>In seconds: about one swing to and fro.</summary>
    const float LookAhead = 4;

    const float Step = 0.02f;

    /// <summary>A slower one only leans on toys.</summary>
    const float LeastSpeed = 1;

    /// <summary>The rope gives, so what would just miss a toy may graze it.</summary>
    const float Margin = 1.1f;

    static readonly Collider[] s_toy = new Collider[1];

    /// <summary>Follows the body on its way round the pivot until it meets a toy.</summary>
    public static bool WillHitToys(Rigidbody body, Vector3 pivot)
    {
        if (body.IsKinematic || body.IsSleeping) return false;
        Vector3 place = body.Position, velocity = body.Velocity;
        float length = Vector3.Distance(place, pivot), radius = Margin * body.Owner.GetBelow<Collider>()!.Bounds.Extents.Y;
        int toys = Layers.Mask("Obstacle");
        for (float time = 0; time < LookAhead; time += Step)
        {
            if (Physics.OverlapSphere(place, radius, s_toy, toys) > 0) return velocity.Length() > LeastSpeed;
            velocity += Physics.Gravity * Step;
            var next = pivot + Vector3.Normalize(place + velocity * Step - pivot) * length;
            velocity = (next - place) / Step;
            place = next;
        }

        return false;
    }
}
