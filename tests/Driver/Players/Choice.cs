using System.Numerics;
using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;

namespace Driver;

/// <summary>A target that can be tapped now, classified by its appearance.</summary>
sealed record Choice(SceneObject Target, string Path, ChoiceKind Kind)
{
    public Vector2 Place => TouchTarget.PlaceOf(Target);

    public static List<Choice> OnOffer() =>
    [
        .. Scenes.FindComponents<Component>()
            .Where(component => component is IPointerClick && component.IsActiveAndEnabled)
            .Select(component => component.Owner).Distinct()
            .Where(target => Rect.Of(target) != null && TouchTarget.FindObstacle(target) == null)
            .Select(target => new Choice(target, ObjectFinder.PathOf(target), KindOf(target))),
    ];

    static ChoiceKind KindOf(SceneObject target)
    {
        string face = SpriteOf(target.Get<Image>());
        if (face.Contains("close") || target.Name.Contains("Close")) return ChoiceKind.Close;

        // Cards and tap-anywhere surfaces show prizes, not costs; only a button's own label tells its cost.
        if (!face.Contains("button")) return target.Get<Toggle>() != null ? ChoiceKind.Setting : ChoiceKind.Other;
        var icons = target.GetAllBelow<Image>().Select(SpriteOf).ToList();
        if (target.GetAllBelow<Text>().Exists(text => text.Value.Contains('$'))) return ChoiceKind.Money;
        if (icons.Exists(icon => icon.Contains("video"))) return ChoiceKind.Video;
        if (icons.Exists(icon => icon.EndsWith("/coin"))) return ChoiceKind.Coins;
        return face.Contains("green") ? ChoiceKind.Main : ChoiceKind.Other;
    }

    static string SpriteOf(Image? image) => image != null && image.Sprite != null ? image.Sprite.Name : "";
}
