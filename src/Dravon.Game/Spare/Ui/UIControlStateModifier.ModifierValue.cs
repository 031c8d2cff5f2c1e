/*
 * Holds one value of a kind known only at run time and writes it to a named property of an
 * element. The value comes from text through Parse, from a live property through the constructor,
 * or from fields set directly. The first two go through Keep, which sets the kind and its field
 * together. Apply takes the value out again with Boxed, fits it to the property's type and calls
 * the setter only if the types agree.
 */
namespace Dravon;

public sealed partial class UIControlStateModifier
{
    /// <summary>A value for some property of an element. Only the field that <see cref="Type"/> names counts.</summary>
    public sealed class ModifierValue
    {
        public enum ValueType
        {
            /// <summary>
            /// Being first, this is the kind of a new value, and Apply does nothing with it.
            /// </summary>
            Type_Invalid,
            Type_Bool,
            Type_Colour,
            Type_Enum,
            Type_Float,
            Type_Int,
            Type_Object,
            Type_Quaternion,
            Type_String,
            Type_Vector2,
            Type_Vector3,
            Type_Vector4,
        }

        /// <summary>
        /// Whoever sets a field by hand must set this too, or Boxed picks another field.
        /// </summary>
        public ValueType Type;
        public bool BoolValue;
        public Colour ColourValue;
        public int EnumValue;
        public float FloatValue;
        public int IntValue;
        public EngineObject? ObjectValue;
        /// <summary>
        /// The declared type of the property that was read, not that of the object held. Parse
        /// leaves it null.
        /// </summary>
        public Type? ObjectType;
        public Quaternion QuaternionValue;
        public string StringValue = "";
        public Vector2 Vector2Value;
        public Vector3 Vector3Value;
        public Vector4 Vector4Value;

        public ModifierValue()
        {
        }

        /// <summary>Takes the value that the element's property has now.</summary>
        public ModifierValue(string propertyName, UIElement element)
        {
            var property = Find(propertyName, element);
            // A missing property hands null to Keep, which leaves the kind at Type_Invalid.
            Keep(property?.Get(element));
            // Keep can't tell the kind of a null reference. Naming it here makes null a real
            // value, so that Apply can later empty the property again.
            if (property != null && property.Type.IsAssignableTo(typeof(EngineObject)))
                (Type, ObjectType) = (ValueType.Type_Object, property.Type);
        }

        /// <summary>
        /// Reads a kind and a value: "Vector2 0.9,0.9", "Colour #c0c0c0", "String Button_Red", "Enum 2".
        /// </summary>
        public static ModifierValue Parse(string text)
        {
            var value = new ModifierValue();
            // Splits at the first space only, so "String Press any key" keeps "Press any key". A
            // kind without a space after it, such as "Float", ends in the exception. "Enum 2" is
            // kept as an integer, which Apply turns into the enum.
            value.Keep(text.Split(' ', 2) switch
            {
                ["Bool", var rest] => bool.Parse(rest),
                ["Colour", var rest] => Colour.Parse(rest),
                ["Enum" or "Int", var rest] => int.Parse(rest),
                ["Float", var rest] => float.Parse(rest),
                ["String", var rest] => rest,
                ["Vector2", var rest] => new Vector2(NumberList.Parse(rest, 2)),
                ["Vector3", var rest] => new Vector3(NumberList.Parse(rest, 3)),
                ["Vector4", var rest] => new Vector4(NumberList.Parse(rest, 4)),
                _ => throw new FormatException($"\"{text}\" names no kind of value: write \"Float 0.5\" or the like"),
            });
            return value;
        }

        /// <summary>Goes through the property's setter. Without such a property nothing happens.</summary>
        public void Apply(string propertyName, UIElement element)
        {
            if (Type == ValueType.Type_Invalid || Find(propertyName, element) is not { CanWrite: true } property)
                return;

            var value = Boxed();
            // Enums are held as plain integers, and only the property knows which enum is meant.
            // The number is not checked against the enum's members.
            if (property.Type.IsEnum && value is int number)
                value = Enum.ToObject(property.Type, number);

            // Null fits reference types only. Other values must match the type without conversion:
            // "Int 1" for a float property is logged and dropped, where "Float 1" is taken.
            if (value == null ? !property.Type.IsValueType : property.Type.IsInstanceOfType(value))
                property.Set(element, value);
            else
                Log.Warn($"{element}: {propertyName} does not take a value of {Type}.");
        }

        /// <summary>
        /// The copy is shallow: both values refer to the same ObjectValue.
        /// </summary>
        public ModifierValue Clone() => (ModifierValue)MemberwiseClone();

        /// <summary>
        /// Searches the element's run-time type, so properties of derived elements are found too.
        /// </summary>
        static Accessor? Find(string propertyName, UIElement element) =>
            MemberTable.Find(element.GetType(), propertyName, MemberUse.Live);

        /// <summary>
        /// There is no default arm, so a new kind needs an arm here as well as a case in Keep;
        /// without the arm, Apply throws.
        /// </summary>
        object? Boxed() => Type switch
        {
            ValueType.Type_Invalid => null,
            ValueType.Type_Bool => BoolValue,
            ValueType.Type_Colour => ColourValue,
            ValueType.Type_Enum => EnumValue,
            ValueType.Type_Float => FloatValue,
            ValueType.Type_Int => IntValue,
            ValueType.Type_Object => ObjectValue,
            ValueType.Type_Quaternion => QuaternionValue,
            ValueType.Type_String => StringValue,
            ValueType.Type_Vector2 => Vector2Value,
            ValueType.Type_Vector3 => Vector3Value,
            ValueType.Type_Vector4 => Vector4Value,
        };

        /// <summary>
        /// Sets the kind and the one field that goes with it. Null or a type not listed, such as
        /// double, changes nothing, so a new object stays Type_Invalid.
        /// </summary>
        void Keep(object? value)
        {
            switch (value)
            {
                case bool flag:
                    (Type, BoolValue) = (ValueType.Type_Bool, flag);
                    break;
                case Colour colour:
                    (Type, ColourValue) = (ValueType.Type_Colour, colour);
                    break;
                // The enum's own type is lost here. A member whose number does not fit an int
                // throws.
                case Enum member:
                    (Type, EnumValue) = (ValueType.Type_Enum, Convert.ToInt32(member));
                    break;
                case float number:
                    (Type, FloatValue) = (ValueType.Type_Float, number);
                    break;
                case int number:
                    (Type, IntValue) = (ValueType.Type_Int, number);
                    break;
                case EngineObject reference:
                    (Type, ObjectValue) = (ValueType.Type_Object, reference);
                    break;
                case Quaternion turn:
                    (Type, QuaternionValue) = (ValueType.Type_Quaternion, turn);
                    break;
                case string text:
                    (Type, StringValue) = (ValueType.Type_String, text);
                    break;
                case Vector2 vector:
                    (Type, Vector2Value) = (ValueType.Type_Vector2, vector);
                    break;
                case Vector3 vector:
                    (Type, Vector3Value) = (ValueType.Type_Vector3, vector);
                    break;
                case Vector4 vector:
                    (Type, Vector4Value) = (ValueType.Type_Vector4, vector);
                    break;
            }
        }
    }
}
