using Engine.Content;
using Engine.UI;

namespace Game.Tests.UI;

/// <summary>Base of tests that put single templates on a canvas.</summary>
public abstract class CanvasTest : GameTest
{
    protected CanvasTest() => Root = new SceneObject("Canvas").Add<Canvas>().Owner;

    protected SceneObject Root { get; }

    protected static void RunSeconds(double seconds) => RunFrames((int)Math.Round(seconds * 60));

    protected static string TextOf(Component view, string name) => view.Owner.FindBelow(name)!.Get<Text>()!.Value;

    protected T Place<T>(string template) where T : class =>
        Assets.Load<SceneObject>(template).Clone(Root).GetBelow<T>(includeInactive: true)!;
}
