import { OnOff } from '../../../foundation/enums/screen';
import { isElement, toArray, valueAt, type XmlValue } from './xmlValue';

/**
 * A view of one element of a description. A path names an element below it, such as "Features.Layer.Still"; without a
 * path the element itself is meant. A missing or malformed element gives nothing, never an error.
 */
export class DeviceXmlReader {
  constructor(readonly data: XmlValue) {}

  /** Whether `Support` is on. */
  supports(path?: string): boolean {
    return this.child(path)?.number('Support') === OnOff.on;
  }

  number(path?: string): number | undefined {
    const value = valueAt(this.data, path);
    return typeof value === 'number' ? value : undefined;
  }

  /** Gives a value as text. Without this, a name such as "4" would be a number, because the parser makes it one. */
  text(path?: string): string | undefined {
    const value = valueAt(this.data, path);
    return value === undefined || typeof value === 'object' ? undefined : String(value);
  }

  child(path?: string): DeviceXmlReader | undefined {
    const value = valueAt(this.data, path);
    return value === undefined || value === null ? undefined : new DeviceXmlReader(value);
  }

  /** Lists every occurrence of an element. */
  list(path?: string): DeviceXmlReader[] {
    return toArray(valueAt(this.data, path)).map((entry) => new DeviceXmlReader(entry));
  }

  /** Finds the first occurrence whose `Value`, or other attribute, is the wanted one. */
  find(path: string, wanted: number | string | undefined, attribute = 'Value'): DeviceXmlReader | undefined {
    if (wanted === undefined) return undefined;
    return this.list(path).find((entry) => entry.text(attribute) === String(wanted));
  }

  /** Lists the numbers of all occurrences, whether written `<Enum>2</Enum>` or `<Enum Value="2"/>`. */
  numbers(path?: string): number[] {
    return toArray(valueAt(this.data, path))
      .map((entry) => (isElement(entry) ? entry.Value : entry))
      .filter((value) => typeof value === 'number');
  }

  /**
   * Gives the parsed value itself. Devices share it, so never change it. Nothing checks that the value has the given
   * `Shape`.
   */
  getData<Shape = XmlValue>(path?: string): Shape | undefined {
    return valueAt(this.data, path) as Shape | undefined;
  }
}
