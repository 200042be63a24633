namespace DorvoBrumo.Backend.Save;

/// <summary>What a write or a deletion has done to the journal.</summary>
public enum PlayerSaveMutationResult
{
    Unchanged = 0,
    Changed = 1,
    InvalidKey = 2,
    NullValue = 3,
    ChangedExistingNull = 4,
}
