using Engine.Objects;
using Engine.UI;
using Engine.UI.Events;
using Engine.UI.Widgets;
using Foundation.UIStates;

namespace Driver;

/// <summary>What the player sees and can do.</summary>
static class ScreenTopics
{
    [Topic("scenes", "the loaded scenes")]
    static IEnumerable<string> LoadedScenes() => Scenes.All.Where(scene => scene.IsLoaded).Select(scene => scene.Name);

    [Topic("screens", "the open screens and popups by the names of their objects")]
    static IEnumerable<string> Screens() =>
        Scenes.FindComponents<Component>().Where(IsScreen).Select(screen => screen.Owner.Name).Distinct();

    [Topic("buttons", "what can be tapped now")]
    static IEnumerable<string> Buttons() => Scenes.FindComponents<Component>()
        .Where(component => component is IPointerClick or TextInput && component.IsActiveAndEnabled)
        .Select(component => component.Owner).Distinct()
        .Where(button => TouchTarget.FindObstacle(button) == null).Select(button => button.Name);

    [Topic("texts", "all that can be read now", OnRequest = true)]
    static IEnumerable<string> Texts() => OnScreen.Graphics().OfType<Text>().Select(text => text.Value);

    static bool IsScreen(Component component) =>
        component is UIIdentityOwner || (component is not Control && component.GetType().Name is var name
            && (name.EndsWith("Popup") || name.EndsWith("Screen") || name.EndsWith("UI")));
}
