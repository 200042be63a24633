using System.Buffers.Binary;
using System.Text;

namespace Foundation;

/// <summary>
/// One record of a database file. The file is nothing but records, one after the other; numbers are little-endian. A record:
/// <list type="number">
/// <item>int32, the length of all that follows</item>
/// <item>one byte: 0, 2 once a later record has replaced this one, or anything else once it is deleted</item>
/// <item>int32, the length of the key, and the key in UTF-8</item>
/// <item>int64, the time of the write in UTC ticks</item>
/// <item>int32, the length of the value, and the value, a BSON document</item>
/// </list>
/// </summary>
sealed record DocumentRecord(string Key, long Offset, int KeyLength, long LastModifiedTicks, int ValueLength)
{
    /// <summary>Bytes of a record beside its key and value.</summary>
    public const int FixedLength = 21;

    public const int MaxKeyLength = 4096;
    public const int MaxDataLength = 33_554_432;
    public const int StateOffset = 4;
    public const byte Deleted = 1;
    public const byte Replaced = 2;

    const int LengthFieldSize = 4;
    const int KeyOffset = 9;

    /// <summary>
    /// The offset of the record that this one replaces. That one comes back if the power fails before this one reaches the disk.
    /// </summary>
    public long? Predecessor { get; init; }

    public int HeaderLength => FixedLength + KeyLength;

    public int Length => HeaderLength + ValueLength;

    public long End => Offset + Length;

    /// <param name="header">The bytes from the record's start on, as many as there are up to the longest header.</param>
    /// <param name="remaining">The bytes from the record's start to the file's end.</param>
    /// <exception cref="InvalidDataException">There is no whole record.</exception>
    public static DocumentRecord Read(ReadOnlySpan<byte> header, long offset, long remaining, out bool isDeleted)
    {
        if (remaining < FixedLength)
            throw new InvalidDataException($"Corrupted: only {remaining} bytes remain, need at least {FixedLength}");

        int dataLength = BinaryPrimitives.ReadInt32LittleEndian(header);
        if (dataLength is < 1 or > MaxDataLength)
            throw new InvalidDataException($"Corrupted: RecordDataLength {dataLength} is invalid (must be 1-{MaxDataLength})");
        if (dataLength > remaining - LengthFieldSize)
            throw new InvalidDataException(
                $"Corrupted: RecordDataLength {dataLength} exceeds remaining file bytes {remaining - LengthFieldSize}");

        // If its successor is there, that one counts. If not, the power has failed before it reached the disk.
        isDeleted = header[StateOffset] is not (0 or Replaced);
        int keyLength = BinaryPrimitives.ReadInt32LittleEndian(header[(StateOffset + 1)..]);
        if (keyLength is < 0 or > MaxKeyLength)
            throw new InvalidDataException($"Corrupted: keyLength {keyLength} is invalid (must be 0-{MaxKeyLength})");
        if (dataLength < DataLength(keyLength, 0))
            throw new InvalidDataException($"Corrupted: RecordDataLength {dataLength} too small for keyLength {keyLength}");

        long ticks = BinaryPrimitives.ReadInt64LittleEndian(header[(KeyOffset + keyLength)..]);
        int valueLength = BinaryPrimitives.ReadInt32LittleEndian(header[(KeyOffset + keyLength + sizeof(long))..]);
        if (valueLength < 0) throw new InvalidDataException($"Corrupted: ValueLength {valueLength} is negative");
        if (dataLength != DataLength(keyLength, valueLength))
            throw new InvalidDataException(
                $"Corrupted: RecordDataLength {dataLength} doesn't match computed {DataLength(keyLength, valueLength)}");

        return new DocumentRecord(
            Encoding.UTF8.GetString(header.Slice(KeyOffset, keyLength)), offset, keyLength, ticks, valueLength);
    }

    /// <summary>
    /// Whether a whole record starts here, for skipping damaged bytes. Relies on the value's own length prefix.
    /// </summary>
    public static bool StartsAt(ReadOnlySpan<byte> bytes, long remaining)
    {
        if (bytes.Length < FixedLength || bytes[StateOffset] > Replaced) return false;
        long dataLength = BinaryPrimitives.ReadInt32LittleEndian(bytes);
        int keyLength = BinaryPrimitives.ReadInt32LittleEndian(bytes[(StateOffset + 1)..]);
        if (dataLength > remaining - LengthFieldSize || keyLength is < 0 or > MaxKeyLength) return false;
        if (bytes.Length < FixedLength + keyLength + sizeof(int)) return false;

        int valueLength = BinaryPrimitives.ReadInt32LittleEndian(bytes[(KeyOffset + keyLength + sizeof(long))..]);
        return valueLength > 0 && dataLength == DataLength(keyLength, valueLength)
            && BinaryPrimitives.ReadInt32LittleEndian(bytes[(FixedLength + keyLength)..]) == valueLength;
    }

    /// <summary>Writes everything before the value.</summary>
    public void WriteHeader(Span<byte> header)
    {
        BinaryPrimitives.WriteInt32LittleEndian(header, Length - LengthFieldSize);
        header[StateOffset] = 0;
        BinaryPrimitives.WriteInt32LittleEndian(header[(StateOffset + 1)..], KeyLength);
        Encoding.UTF8.GetBytes(Key, header[KeyOffset..]);
        BinaryPrimitives.WriteInt64LittleEndian(header[(KeyOffset + KeyLength)..], LastModifiedTicks);
        BinaryPrimitives.WriteInt32LittleEndian(header[(KeyOffset + KeyLength + sizeof(long))..], ValueLength);
    }

    /// <summary>64 bits wide: damaged lengths can add up to anything.</summary>
    public static long DataLength(int keyLength, int valueLength) =>
        (long)FixedLength - LengthFieldSize + keyLength + valueLength;
}
