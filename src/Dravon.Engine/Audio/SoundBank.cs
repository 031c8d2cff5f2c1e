using System.Xml;
using System.Xml.Linq;

namespace Dravon.Engine;

/// <summary>The groups and events of one .sounds file.</summary>
sealed class SoundBank : EngineObject
{
    public SoundBank(ContentFile file)
    {
        foreach (var element in file.Xml().Elements())
        {
            try
            {
                Read(element, file);
            }
            catch (XmlException fault)
            {
                file.Error(fault.LineNumber, fault.Message);
            }
        }
    }

    public List<(string Name, string? Parent, float Level)> Groups { get; } = [];

    public List<SoundEvent> Events { get; } = [];

    void Read(XElement element, ContentFile file)
    {
        if (element.Kind == "Group")
        {
            element.Allow("name parent volume");
            Groups.Add((element.Required("name"), element.Text("parent"), element.Number("volume", 1)));
            return;
        }

        if (element.Kind != "Event")
            throw element.Fault("only Group and Event may stand here");

        var read = new SoundEvent(element, file.Path[..(file.Path.LastIndexOf('/') + 1)]);
        if (read.Paths.FirstOrDefault(path => !Packaged.Exists(path)) is { } missing)
            throw element.Fault($"there is no sound {missing}");
        Events.Add(read);
    }
}
