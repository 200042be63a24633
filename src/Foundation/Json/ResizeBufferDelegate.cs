namespace Foundation;

/// <summary>Returns a buffer of at least the required length that begins with the bytes of the old one.</summary>
public delegate byte[] ResizeBufferDelegate(byte[] oldBuffer, int requiredCapacity);
