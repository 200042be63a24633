using Core.Notifications;
using Engine.Device;

namespace Game.Tests.Notifications;

public sealed class NotificationServiceTests : GameTest
{
    readonly Phone m_phone = new();

    public NotificationServiceTests() => Platform.Notifications = m_phone;

    [Fact]
    public void Players_are_asked_at_chosen_levels_and_their_answer_is_reported()
    {
        CompleteLevels(0, 7, 8, 9);
        Assert.Equal(1, m_phone.Questions);
        Config.Set("notification_permission_show_levels", "3,7");
        CompleteLevels(3, 8);
        Assert.Equal(2, m_phone.Questions);
        Config.Set("notification_permission_show_levels", "3, 7");
        CompleteLevels(3, 7, 8);
        Assert.Equal(3, m_phone.Questions);
        Assert.Contains("is not a level list", Assert.Single(TakeProblems()));
    }

    [Fact]
    public void Who_has_agreed_already_is_not_asked()
    {
        m_phone.IsPermitted = true;
        CompleteLevels(8);
        Assert.Equal(0, m_phone.Questions);
        Assert.True(NotificationService.Instance.HasRequestedPermission);
    }

    static void CompleteLevels(params int[] levels)
    {
        foreach (int level in levels) NotificationService.Instance.OnLevelCompleted(level);
    }

    sealed class Phone : INotifications
    {
        public LocalNotification? OpenedBy => null;

        public void DeclareGroups(IReadOnlyList<NotificationGroup> groups) { }

        public int Questions { get; private set; }

        public bool IsPermitted { get; set; }

        public IReadOnlyCollection<LocalNotification> Scheduled => [];

        public void RequestPermission(Action<PermissionAnswer> onAnswered)
        {
            Questions++;
            onAnswered(PermissionAnswer.DeniedForGood);
        }

        public void Schedule(LocalNotification notification) { }

        public void Cancel(int id) { }

        public void CancelAll() { }
    }
}
