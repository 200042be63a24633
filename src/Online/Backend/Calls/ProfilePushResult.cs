namespace DorvoBrumo.Backend;

/// <summary>What has become of a name and a picture that were sent to the server.</summary>
public enum ProfilePushResult
{
    Ok = 0,
    Offline = 1,
    InvalidUsername = 2,
    Rejected = 3,
}
