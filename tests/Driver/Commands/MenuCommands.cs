using System.Numerics;
using Core;
using Core.UI;
using Engine.Content;
using Engine.Drawing;
using Engine.Objects;
using Engine.UI;

namespace Driver;

/// <summary>Fills the menu's button columns without running the events that own the buttons.</summary>
static class MenuCommands
{
    static readonly (string Tone, string Icon, string Label)[] s_samples =
    [
        ("coral", "trophy", "2d 4h"), ("sun", "bullseye", "5h 12m"), ("mint", "ferris-wheel", "38m"), ("grape", "castle", "1d 2h"),
        ("blue", "clipboard", "3/5"), ("pink", "wrapped-gift", "6h"), ("green", "coins", "-60%"), ("blue", "ladder", "9h 30m"),
    ];

    [Command("column SIDE COUNT", "adds so many sample buttons to the menu's Left or Right column: Left0, Left1 and on")]
    static void Fill(Session session, string side, int count)
    {
        var column = MenuIconSlider.Find(Enum.Parse<MenuIconSlider.Side>(side));
        if (column == null) throw session.Failure("the menu isn't shown");
        for (int i = 0; i < count; i++)
        {
            var (tone, icon, label) = s_samples[(i + 5 * (int)column.ColumnSide) % s_samples.Length];
            var button = Assets.Load<SceneObject>("ui/MenuButton").Clone(column.Content!.Owner);
            button.Name = side + i;
            button.Get<Image>()!.Sprite = Assets.Load<Sprite>($"art/ui/disc-{tone}");
            button.Find("Icon")!.Get<Image>()!.Sprite = Assets.Load<Sprite>($"art/icons/{icon}");
            button.Find("Plate")!.Get<Image>()!.Sprite = Assets.Load<Sprite>($"art/ui/label-{tone}");
            var text = button.Find("Plate/Label")!.Get<Text>()!;
            (text.Value, text.Style) = (label, Assets.Load<TextStyle>($"text/{tone}"));
        }
    }

    [Command("tint NAME", "dims the menu around that object, as a tutorial does")]
    static void Tint(Session session, string name)
    {
        var target = Scenes.FindObject(name);
        if (target == null) throw session.Failure($"there is no {name}");
        UIController.Instance!.TutorialTint!.Show(target.GetOrAdd<Canvas>(), Vector2.UnitX);
    }
}
