namespace DorvoBrumo.Support;

/// <summary>The conversation with support inside the game. Without the support kit it is not installed.</summary>
public class HelpshiftService : Service<HelpshiftService>
{
    public event Action<int>? UnreadMessageCountChanged;

    public virtual bool IsInstalled => false;

    public int UnreadMessageCount { get; private set; }

    public virtual Promise<HelpshiftContactResult> ContactSupportAsync() => HelpshiftContactResult.NotInstalled;

    protected void SetUnreadMessageCount(int count)
    {
        if (count == UnreadMessageCount) return;
        UnreadMessageCount = count;
        UnreadMessageCountChanged?.Invoke(count);
    }
}
