using Engine.Content;

namespace Foundation.Tweening;

/// <summary>An authored ease: the name of a built-in one, or the path of a <see cref="CustomEaseAsset"/>.</summary>
public readonly record struct EaseSelector(JTEase Ease, CustomEaseAsset? EaseAsset = null) : ITextValue<EaseSelector>
{
    public static readonly EaseSelector Default = new(JTEase.InOutQuad);

    public static string Expected => "an ease such as OutBack, or the path of a CustomEaseAsset";

    public bool IsBuiltInEase => EaseAsset == null;

    public static implicit operator EaseSelector(JTEase ease) => new(ease);

    public static implicit operator JTEase(EaseSelector selector) => selector.ToEase();

    public static bool TryRead(string text, out EaseSelector selector)
    {
        // A number would pass for a name, and nobody could tell what it means.
        if (char.IsLetter(text.FirstOrDefault()) && Enum.TryParse(text, ignoreCase: true, out JTEase ease))
        {
            selector = ease;
            return true;
        }

        selector = new EaseSelector(JTEase.Linear, Assets.Find<CustomEaseAsset>(text));
        return selector.EaseAsset != null;
    }

    public JTEase ToEase() => EaseAsset != null ? EaseAsset.Handle : Ease;
}
