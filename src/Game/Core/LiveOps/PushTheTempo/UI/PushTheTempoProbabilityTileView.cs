using System.Globalization;
using Core.Shop.Data;
using Core.Texts;
using Core.UI;
using Engine.Drawing;
using Engine.UI;

namespace Core.LiveOps.PushTheTempo;

/// <summary>One prize with its odds, or with a tick when none of its kind is left.</summary>
public sealed class PushTheTempoProbabilityTileView : Component
{
    /// <summary>A chance below this many percent is shown with all its digits, so that it never reads as none.</summary>
    const decimal LeastRounded = 0.1m;

    [Authored] Image m_cabin = null!;
    [Authored] UIRewardItem m_rewardItem = null!;
    [Authored] Text m_probabilityText = null!;
    [Authored] SceneObject m_wonOverlay = null!;

    public GameResourceType Type { get; private set; }

    public long Amount { get; private set; }

    public bool IsClaimed { get; private set; }

    public void Bind(GameResourceType type, long amount, string percentText, bool claimed, Sprite cabin)
    {
        m_cabin.Sprite = cabin;
        (Type, Amount, IsClaimed) = (type, amount, claimed);
        m_rewardItem.SetData(type, amount);
        m_probabilityText.Value = InPlayersNotation(percentText);
        m_probabilityText.Owner.SetActive(!claimed);
        m_wonOverlay.SetActive(claimed);
    }

    /// <summary>46.155% is shown as 46.2%, and in Turkish as %46,2.</summary>
    static string InPlayersNotation(string percentText)
    {
        string number = percentText.TrimEnd('%');
        decimal percent = decimal.Parse(number, CultureInfo.InvariantCulture);
        if (percent >= LeastRounded) number = percent.ToString("0.#", CultureInfo.InvariantCulture);
        return Loc.Get("push_the_tempo.odds.percent", ("n", number.Replace(".", Loc.Get("push_the_tempo.odds.decimal_mark"))));
    }
}
