using System.Runtime.InteropServices;
using System.Text;

namespace Dravon.Server;

/// <summary>An SQLite file. For one thread at a time.</summary>
/// <remarks>
/// Calls SQLite itself, and keeps each statement that was prepared. A small command spent more time in a library
/// between than in SQLite.
/// </remarks>
sealed unsafe partial class Database : IDisposable
{
    const string Library = "e_sqlite3";

    // SQLite's numbers.
    const int OK = 0, OutOfMemory = 7, HasRow = 100, Done = 101, ReadWrite = 0x2, Create = 0x4, OneThread = 0x8000;

    /// <summary>Tells SQLite to copy what it is given.</summary>
    const nint Copy = -1;

    readonly Dictionary<string, nint> prepared = [];
    byte[] utf8 = new byte[1024];
    nint handle;

    /// <summary>Opens the file, or makes it.</summary>
    /// <param name="patience">How long to wait for another program that has it open.</param>
    /// <exception cref="DatabaseException">As from every call below.</exception>
    public Database(string file, TimeSpan patience)
    {
        try
        {
            Check(sqlite3_open_v2(file, out handle, ReadWrite | Create | OneThread, 0));
            Check(sqlite3_busy_timeout(handle, (int)patience.TotalMilliseconds));
        }
        catch
        {
            Dispose();
            throw;
        }
    }

    public bool IsOpen => handle != 0;

    /// <summary>
    /// The file was deleted, moved or replaced since it was opened. On Windows nobody can do that.
    /// </summary>
    public bool HasLostItsPlace
    {
        get
        {
            const int HasMoved = 20;
            var moved = 0;
            _ = sqlite3_file_control(handle, "main", HasMoved, &moved);
            return moved != 0;
        }
    }

    public bool InTransaction => handle != 0 && sqlite3_get_autocommit(handle) == 0;

    /// <summary>Runs statements without parameters, up to the first that fails.</summary>
    public void RunScript(string sql) => Check(sqlite3_exec(handle, sql, 0, 0, 0));

    /// <param name="values">For $1, $2 and so on: texts, whole numbers, bytes or null.</param>
    public void Execute(string sql, params ReadOnlySpan<object?> values) => Run(sql, _ => { }, values);

    /// <returns>What was made of each row.</returns>
    public List<T> Read<T>(string sql, Func<Row, T> make, params ReadOnlySpan<object?> values)
    {
        List<T> rows = [];
        Run(sql, row => rows.Add(make(row)), values);
        return rows;
    }

    /// <summary>The file as it stands after the last commit, also if it has been deleted since it was opened.</summary>
    public byte[] Contents()
    {
        long size;
        var start = sqlite3_serialize(handle, "main", &size, 0);
        if (start == null)
            throw new DatabaseException(OutOfMemory, "The file cannot be copied.");

        var bytes = new ReadOnlySpan<byte>(start, (int)size).ToArray();
        sqlite3_free(start);
        return bytes;
    }

    public void Dispose()
    {
        foreach (var statement in prepared.Values)
            _ = sqlite3_finalize(statement);
        prepared.Clear();
        _ = sqlite3_close(handle);
        handle = 0;
    }

    void Run(string sql, Action<Row> take, ReadOnlySpan<object?> values)
    {
        var statement = Prepare(sql);
        try
        {
            for (var i = 0; i < values.Length; i++)
                Check(Bind(statement, i + 1, values[i]));
            while (Check(sqlite3_step(statement)) == HasRow)
                take(new Row(statement));
        }
        finally
        {
            _ = sqlite3_reset(statement); // fails if the step has, which was told
        }
    }

    nint Prepare(string sql)
    {
        ObjectDisposedException.ThrowIf(handle == 0, this);
        if (!prepared.TryGetValue(sql, out var statement))
        {
            Check(sqlite3_prepare_v2(handle, sql, -1, out statement, 0));
            prepared[sql] = statement;
        }

        return statement;
    }

    int Bind(nint statement, int index, object? value)
    {
        switch (value)
        {
            case null:
                return sqlite3_bind_null(statement, index);
            case int number:
                return sqlite3_bind_int(statement, index, number);
            case string text:
                if (utf8.Length < Encoding.UTF8.GetMaxByteCount(text.Length))
                    utf8 = new byte[Encoding.UTF8.GetMaxByteCount(text.Length)];
                fixed (byte* start = utf8)
                    return sqlite3_bind_text(statement, index, start, Encoding.UTF8.GetBytes(text, utf8), Copy);
            case byte[] bytes:
                // Also an empty array has an address this way: none would stand for null.
                fixed (byte* start = &MemoryMarshal.GetArrayDataReference(bytes))
                    return sqlite3_bind_blob(statement, index, start, bytes.Length, Copy);
            default:
                throw new ArgumentException($"{value.GetType()} is no value of a column.");
        }
    }

    int Check(int result) => result is OK or HasRow or Done
        ? result
        : throw new DatabaseException(result & byte.MaxValue, Marshal.PtrToStringUTF8(sqlite3_errmsg(handle)));

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int sqlite3_open_v2(string file, out nint database, int flags, nint system);

    [LibraryImport(Library)]
    private static partial int sqlite3_close(nint database);

    [LibraryImport(Library)]
    private static partial int sqlite3_busy_timeout(nint database, int ms);

    [LibraryImport(Library)]
    private static partial int sqlite3_get_autocommit(nint database);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int sqlite3_file_control(nint database, string schema, int operation, int* answer);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial byte* sqlite3_serialize(nint database, string schema, long* size, uint flags);

    [LibraryImport(Library)]
    private static partial void sqlite3_free(byte* memory);

    [LibraryImport(Library)]
    private static partial nint sqlite3_errmsg(nint database);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int sqlite3_exec(nint database, string sql, nint call, nint argument, nint error);

    [LibraryImport(Library, StringMarshalling = StringMarshalling.Utf8)]
    private static partial int sqlite3_prepare_v2(
        nint database, string sql, int length, out nint statement, nint rest);

    [LibraryImport(Library)]
    private static partial int sqlite3_bind_null(nint statement, int index);

    [LibraryImport(Library)]
    private static partial int sqlite3_bind_int(nint statement, int index, int value);

    [LibraryImport(Library)]
    private static partial int sqlite3_bind_text(nint statement, int index, byte* text, int length, nint release);

    [LibraryImport(Library)]
    private static partial int sqlite3_bind_blob(nint statement, int index, byte* bytes, int length, nint release);

    [LibraryImport(Library)]
    private static partial int sqlite3_step(nint statement);

    [LibraryImport(Library)]
    private static partial int sqlite3_reset(nint statement);

    [LibraryImport(Library)]
    private static partial int sqlite3_finalize(nint statement);

    [LibraryImport(Library)]
    private static partial int sqlite3_column_int(nint statement, int column);

    [LibraryImport(Library)]
    private static partial byte* sqlite3_column_text(nint statement, int column);

    [LibraryImport(Library)]
    private static partial byte* sqlite3_column_blob(nint statement, int column);

    [LibraryImport(Library)]
    private static partial int sqlite3_column_bytes(nint statement, int column);

    /// <summary>The row of a result that is being read.</summary>
    public readonly struct Row(nint statement)
    {
        public int Number(int column) => sqlite3_column_int(statement, column);

        public string Text(int column) => TextOrNull(column) ?? throw new InvalidDataException("A text is missing.");

        public string? TextOrNull(int column)
        {
            var start = sqlite3_column_text(statement, column);
            return start == null ? null : Encoding.UTF8.GetString(start, sqlite3_column_bytes(statement, column));
        }

        public byte[] Bytes(int column)
        {
            var start = sqlite3_column_blob(statement, column);
            return new ReadOnlySpan<byte>(start, sqlite3_column_bytes(statement, column)).ToArray();
        }
    }
}

/// <summary>SQLite could not do what it was asked for.</summary>
/// <param name="code">SQLite's number for the kind of failure.</param>
sealed class DatabaseException(int code, string? message) : Exception($"SQLite: {message} ({code})")
{
    public int Code { get; } = code;
}
