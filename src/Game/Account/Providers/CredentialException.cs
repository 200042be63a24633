namespace DorvoBrumo.Social;

/// <summary>A sign-in service has given no usable credential.</summary>
public sealed class CredentialException(string message, Exception? inner = null) : Exception(message, inner);
