namespace Foundation.WorkScheduling;

/// <summary>
/// A job that must get done even across restarts, such as reporting a purchase. Its public properties are stored; its class needs
/// a name that never changes, see <see cref="PersistentJobService.Register{T}"/>.
/// </summary>
public interface IPersistentJob
{
    /// <summary>Once in each run of the program, before the first attempt.</summary>
    void OnDeserialize();

    /// <summary>False lets the job wait without counting as a failure.</summary>
    bool CanRun();

    /// <summary>One attempt. Throw to be tried again later, and <see cref="AbortJobException"/> to give up.</summary>
    Promise RunAsync();
}
