using System.Text;

namespace Foundation.Promises;

/// <summary>How many calls of one asynchronous method are suspended, and the peak of that number.</summary>
sealed class StateMachineUsage
{
    static readonly List<StateMachineUsage> s_all = [];

    public StateMachineUsage(Type stateMachineType)
    {
        MethodName = AsyncMethodName.Of(stateMachineType);
        s_all.Add(this);
    }

    public string MethodName { get; }

    public int Waiting { get; set; }

    public int Capacity { get; set; }

    /// <summary>Leaves out the methods that rarely wait more than a few times at once.</summary>
    public static void GetSummaries(StringBuilder text)
    {
        text.Append("StateMachine Runners (Capacity > 4):\n-------------------------\n");
        foreach (var usage in s_all)
        {
            if (usage.Capacity > 4)
                text.Append(usage.MethodName).Append(": ").Append(usage.Waiting).Append('/').Append(usage.Capacity).Append('\n');
        }
    }
}
