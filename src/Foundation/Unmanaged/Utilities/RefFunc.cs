namespace Foundation.Unmanaged;

/// <summary>A function of two values that are too large to be copied for each call.</summary>
public delegate TResult RefFunc<T1, T2, out TResult>(ref T1 arg1, ref T2 arg2);
