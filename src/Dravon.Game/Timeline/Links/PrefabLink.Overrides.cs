namespace QOR;

public sealed partial class PrefabLink
{
    /// <summary>What content writes. It is compiled into records when the file is read, and then dropped.</summary>
    public Override[] Overrides = [];

    protected override void OnRead(Action<string> report)
    {
        if (Overrides.Length > 0)
            new PrefabLinkCompiler(this, report).Compile();
        Overrides = [];
    }

    /// <summary>One change to the copy.</summary>
    public sealed class Override
    {
        /// <summary>
        /// The name or path of an object of the template; none for its root. "Gun > Barrel" leads through the link Gun.
        /// </summary>
        public string Object = "";

        public bool? Active;
        public int? Layer;
        public string? Tag;

        /// <summary>Without one, the first component that has the member.</summary>
        public Type? Component;

        /// <summary>Adds the component rather than looks for it.</summary>
        public bool Create;

        /// <summary>A path of members; with "$" at its end, the length of a list.</summary>
        public string? Member;

        /// <summary>For a reference: an object of the copy, or an asset.</summary>
        public string Value = "";

        /// <summary>In place of <see cref="Value"/>: an object of the file that holds the link.</summary>
        public SceneObject? Outside;

        /// <summary>An object of the link's container, to be copied below the object.</summary>
        public SceneObject? Add;
    }
}
