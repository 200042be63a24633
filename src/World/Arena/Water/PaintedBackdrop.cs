using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Core.Gameplay;

/// <summary>An arena's painted backdrop, which has to stand behind the far edge of the water.</summary>
sealed class PaintedBackdrop
{
    readonly SpriteRenderer m_picture;

    // As authored.
    readonly Vector3 m_localPosition, m_localScale;

    PaintedBackdrop(SpriteRenderer picture)
    {
        m_picture = picture;
        (m_localPosition, m_localScale) = (picture.Owner.LocalPosition, picture.Owner.LocalScale);
    }

    /// <summary>The picture that stands beside the water, if there is one.</summary>
    public static PaintedBackdrop? FindFor(SceneObject water)
    {
        if (water.Parent == null) return null;
        var pictures = water.Parent.GetAllBelow<SpriteRenderer>(includeInactive: true);
        var picture = pictures.Find(sprite => !sprite.Owner.IsBelow(water));
        return picture != null ? new PaintedBackdrop(picture) : null;
    }

    /// <summary>Moves the backdrop away from the camera and enlarges it alike, so that it looks the same.</summary>
    /// <param name="leastZ">Where it may begin.</param>
    public void PushBehind(float leastZ)
    {
        var camera = LevelInPlay.Current != null ? LevelInPlay.Current.GameplayCamera : null;
        if (m_picture == null || m_picture.Sprite == null || camera == null) return;
        var (place, sprite, eye) = (m_picture.Owner, m_picture.Sprite, camera.Owner.Position);
        var authored = Matrix4x4.CreateScale(m_localScale) * Matrix4x4.CreateFromQuaternion(place.LocalRotation)
            * Matrix4x4.CreateTranslation(m_localPosition) * place.Parent!.LocalToWorld;
        var corner = new Vector3(-sprite.Pivot * sprite.Size, 0);
        float distance = new Bounds(corner, corner + new Vector3(sprite.Size, 0)).Transform(authored).Min.Z - eye.Z;
        float factor = distance > 0.01f ? MathF.Max(1, (leastZ - eye.Z) / distance) : 1;
        var position = place.Parent.ToLocal(eye + factor * (authored.Translation - eye));
        var scale = factor * m_localScale;
        if (Vector3.DistanceSquared(position, place.LocalPosition) > 1e-8f) place.LocalPosition = position;
        if (Vector3.DistanceSquared(scale, place.LocalScale) > 1e-10f) place.LocalScale = scale;
    }
}
