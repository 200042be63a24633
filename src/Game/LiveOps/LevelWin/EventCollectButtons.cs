namespace Core.LiveOps;

/// <summary>The active <see cref="IEventCollectButton"/>s. The newest is called first; one that throws is skipped.</summary>
public static class EventCollectButtons
{
    static readonly List<IEventCollectButton> s_buttons = [];

    public static void Register(IEventCollectButton? button)
    {
        if (button != null && !s_buttons.Contains(button)) s_buttons.Add(button);
    }

    public static void Unregister(IEventCollectButton button) => s_buttons.Remove(button);

    /// <summary>The active button of that class, such as the one that an introduction points at.</summary>
    public static T? Find<T>() where T : class, IEventCollectButton => s_buttons.FindLast(static button => button is T) as T;

    public static bool AnyLevelWinCollectWillBlockInput() => Ask(static button => button.WillBlockInput()).Contains(true);

    public static void CollectLevelWinPromises(List<Promise> into) =>
        into.AddRange(Ask(static button => FinishAsync(button.PlayLevelWinCollectAsync())));

    /// <summary>One that fails on its way must not end the wait for the others.</summary>
    static async Promise FinishAsync(Promise collect)
    {
        try { await collect; }
        catch (Exception exception) { Log.Exception(exception); }
    }

    static List<T> Ask<T>(Func<IEventCollectButton, T> question)
    {
        var answers = new List<T>();
        foreach (var button in Enumerable.Reverse(s_buttons).ToArray())
        {
            try { answers.Add(question(button)); }
            catch (Exception exception) { Log.Exception(exception); }
        }

        return answers;
    }
}
