using System.Numerics;

namespace Core.UI;

/// <summary>
/// How icons fly to counters and buttons. The path is laid at the start, and bends with its target: the window may be resized, or a bar
/// slide in, before the icon lands.
/// </summary>
public static class Flight
{
    /// <param name="path">In the space of the icon's parent, from its place to the target's. Disposed of with the flight.</param>
    public static TweenHandle FlyAlong(this SceneObject icon, TweenPathData path, SceneObject target, float duration, JTEase ease)
    {
        var end = path.Path[^1].AsVector3();
        return icon.FlyAlong(path, () => target != null ? end = CanvasSpace.PositionIn(icon.Parent, target) : end, duration, ease);
    }

    /// <param name="landing">Where the target is now, in the same space.</param>
    public static TweenHandle FlyAlong(
        this SceneObject icon, TweenPathData path, Func<Vector3> landing, float duration, JTEase ease)
    {
        var context = new ContextParams(icon, landing);
        context.SetRawData(path.Path[^1].AsVector3());
        return TweenPathUtility.JTPath(path, duration, ease, context, static (in c, in tween, _, place) =>
        {
            var moved = ((Func<Vector3>)c.Context2!)() - c.GetRawData<Vector3>();
            ((SceneObject)c.Context1!).LocalPosition = place.AsVector3() + moved * Math.Clamp(tween.CurrentValue.X, 0, 1);
        }).BindLifetime(icon);
    }
}
