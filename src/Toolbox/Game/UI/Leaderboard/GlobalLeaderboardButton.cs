using DorvoBrumo.Backend;
using Engine.Loop;
using Engine.UI.Widgets;

namespace Core.UI;

/// <summary>A button that opens the leaderboard, and is there only while a server can fill it.</summary>
public sealed class GlobalLeaderboardButton : Component
{
    const float PollSeconds = 1;

    /// <summary>The object that is shown and hidden; not this one, which must keep polling.</summary>
    [Authored] SceneObject m_root = null!;

    [Authored] Button m_button = null!;

    double m_nextPoll;

    public override void OnCreate() => m_button.Clicked.Add(Open);

    public override void OnEnable() => Refresh();

    public override void OnUpdate()
    {
        if (Time.UnscaledNow >= m_nextPoll) Refresh();
    }

    public void Refresh()
    {
        m_nextPoll = Time.UnscaledNow + PollSeconds;
        m_root.SetActive(LeaderboardFeature.IsAvailable && BackendService.Instance.IsConfigured);
    }

    public void Open() => UIController.Instance!.ShowLeaderboardUI(true);
}
