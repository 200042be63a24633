namespace Foundation.Unmanaged;

/// <summary>A function that takes two large structs by reference.</summary>
public delegate TResult RefFunc<T1, T2, out TResult>(ref T1 arg1, ref T2 arg2);
