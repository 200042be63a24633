using System.Numerics;
using Engine.Objects;

namespace Engine.Drawing;

/// <summary>Where the particles of a system are: how their space lies in the world, and how large they are in it.</summary>
readonly struct ParticleCoordinates(SceneObject emitter, SceneObject? anchor, ParticleEffect effect)
{
    /// <summary>What the particles move along with; null if they go their own way.</summary>
    public SceneObject? Carrier => effect.Space switch
    {
        ParticleSpace.Local => emitter,
        ParticleSpace.Anchor when anchor != null => anchor,
        _ => null,
    };

    /// <summary>How large a particle of size 1 is.</summary>
    public float Scale => effect.Scaling switch
    {
        ParticleScaling.All => ScaleOf(emitter.LocalToWorld),
        ParticleScaling.Own => emitter.LocalScale.X,
        _ => 1,
    };

    public Matrix4x4 ToWorld
    {
        get
        {
            var carrier = Carrier;
            if (carrier == null) return Matrix4x4.Identity;
            if (effect.Scaling == ParticleScaling.All || carrier != emitter) return carrier.LocalToWorld;
            var place = Matrix4x4.CreateScale(Scale) * Matrix4x4.CreateFromQuaternion(carrier.Rotation);
            place.Translation = carrier.Position;
            return place;
        }
    }

    public Matrix4x4 FromWorld
    {
        get
        {
            var carrier = Carrier;
            if (carrier == null) return Matrix4x4.Identity;
            if (effect.Scaling == ParticleScaling.All || carrier != emitter) return carrier.WorldToLocal;
            Matrix4x4.Invert(ToWorld, out var inverse);
            return inverse;
        }
    }

    public static float ScaleOf(in Matrix4x4 place) => MathF.Max(new Vector3(place.M11, place.M12, place.M13).Length(), 1e-6f);

    /// <summary>Takes the start of a particle from the emitter's own space to that of the particles.</summary>
    /// <param name="place">Where the emitter stood at the birth.</param>
    public (Vector3 Position, Vector3 Velocity) FromEmitter(in Matrix4x4 place, Vector3 position, Vector3 velocity)
    {
        float factor = effect.Scaling == ParticleScaling.All ? 1 : Scale / ScaleOf(place);
        bool scalesPlaces = effect.Scaling != ParticleScaling.Shape;
        if (effect.Space == ParticleSpace.Local)
        {
            if (!scalesPlaces) position /= factor;
            bool isElsewhere = place.Translation != emitter.Position;
            return (isElsewhere ? position + Vector3.Transform(place.Translation, FromWorld) : position, velocity);
        }

        position = Vector3.Transform(scalesPlaces ? position * factor : position, place);
        velocity = Vector3.TransformNormal(velocity, place) * factor;
        if (effect.Space == ParticleSpace.World || anchor == null) return (position, velocity);
        var toAnchor = anchor.WorldToLocal;
        return (Vector3.Transform(position, toAnchor), Vector3.TransformNormal(velocity, toAnchor));
    }

    /// <summary>Takes a start from the space of the <see cref="ParticleSystem.ShapeSource"/> to the emitter.</summary>
    public ParticleStart FromSource(in ParticleStart start, SceneObject source)
    {
        var position = emitter.ToLocal(source.ToWorld(start.Position));

        // This scaling takes the parents' scale out of every place, but the source stands where it is.
        if (effect.Scaling == ParticleScaling.Own && Scale is not 0 and var scale)
            position *= ScaleOf(emitter.LocalToWorld) / scale;
        var direction = Vector3.Transform(start.Direction, Quaternion.Conjugate(emitter.Rotation) * source.Rotation);
        return start with { Position = position, Direction = direction };
    }
}
