/*
 * Tweens one shader property of a material from its value at the call. Floats, vectors and colours
 * all become Vector4s and share the private Start, whose callback writes the whole vector back.
 */
using System.Numerics;
using Engine.Drawing;
using Engine.Maths;

namespace Foundation.Tweening;

/// <summary>
/// Tweens a material, which affects all renderers that share it; <see cref="Renderer.OwnMaterial"/> gives a private copy.
/// </summary>
public static class TweenMaterialExtensions
{
    /// <summary>
    /// The float's target sits in X; Y, Z and W head for 0.
    /// </summary>
    public static TweenHandle JTFloat(this Material target, ShaderProperty property, float value, float duration, JTEase ease) =>
        Start(target, property, target.Values.GetVector(property), new Vector4(value, 0, 0, 0), duration, ease);

    public static TweenHandle JTVector(
        this Material target, ShaderProperty property, Vector4 value, float duration, JTEase ease) =>
        Start(target, property, target.Values.GetVector(property), value, duration, ease);

    public static TweenHandle JTColor(this Material target, ShaderProperty property, Color color, float duration, JTEase ease) =>
        Start(target, property, target.Values.GetColor(property).ToVector4(), color.ToVector4(), duration, ease);

    static TweenHandle Start(Material target, ShaderProperty property, Vector4 from, Vector4 to, float duration, JTEase ease)
    {
        // The callback is static and can't capture the property, so the context carries it as raw
        // data next to the material. It has to be set before the tween starts.
        var context = new ContextParams(target);
        context.SetRawData(property);
        return PropertyTween.Start(target, context, from, to, duration, ease,
            static (in c, in _, _, current) => c.Target<Material>().Values.Set(c.GetRawData<ShaderProperty>(), current));
    }
}
