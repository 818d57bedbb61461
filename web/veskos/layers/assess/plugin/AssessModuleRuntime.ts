import { isObject } from '../../../../common/isRecord';

type ModuleFunction = (...args: unknown[]) => unknown;

/** Where a starting module finds the record into which it puts its functions. */
export interface ModuleRecord {
  methods: Map<string, ModuleFunction>;
}

/** The page-global name of the record. There is one slot for all devices, taken only while a module starts. */
export const MODULE_SLOT = '_instance';

const LENGTH_BYTES = 4;

interface ModuleExports {
  memory: WebAssembly.Memory;
  /** Registers the functions of the module. */
  start(): void;
  /** Carries out the function that was registered under this number. */
  call(id: number): void;
}

/**
 * Runs a module for the resource assessment. A module knows neither JSON nor the page. It reads its arguments value by
 * value and builds its answer in the same way, each value being known by a number. Number 0 is "nothing". The page's
 * own objects are out of its reach, because all that it can name came out of JSON text or was made by itself.
 *
 * A module that was built for another runtime asks for imports that are missing here, and so does not start.
 */
export class AssessModuleRuntime {
  private exports?: ModuleExports;
  private record?: ModuleRecord;
  private args: unknown[] = [];
  /** The values of the call under way. */
  private values: unknown[] = [undefined];
  private answer: unknown;

  /** The numbers of texts for the whole run. The next field is what the module remembers. */
  private readonly textIds = new Map<string, number>();
  private readonly texts: (string | undefined)[] = [undefined];
  private readonly remembered = new Map<number, unknown>();

  readonly importObject = {
    env: {
      abort: (): never => {
        throw new Error('the module gave up');
      },
    },
    // A name is the address of a text in the module's memory.
    assess: {
      register: (name: number, id: number) => {
        this.record?.methods.set(this.readText(name), (...args) => this.call(id, args));
      },
      argument: (position: number) => this.keep(this.args[position]),
      answer: (value: number) => {
        this.answer = this.values[value];
      },

      field: (value: number, name: number) => {
        const owner = this.values[value];
        const key = this.readText(name);
        return this.keep(isObject(owner) && Object.hasOwn(owner, key) ? Reflect.get(owner, key) : undefined);
      },
      count: (value: number) => {
        const list = this.values[value];
        return Array.isArray(list) ? list.length : 0;
      },
      item: (value: number, position: number) => {
        const list = this.values[value];
        return this.keep(Array.isArray(list) ? list[position] : undefined);
      },
      /** Gives `fallback` for whatever is no number. */
      toNumber: (value: number, fallback: number) => {
        const held = this.values[value];
        if (typeof held === 'boolean') return Number(held);
        return typeof held === 'number' ? held : fallback;
      },
      /** Gives a number that only equal texts share. */
      toTextId: (value: number) => this.identify(this.values[value]),
      fromTextId: (id: number) => this.keep(this.texts[id]),

      makeRecord: () => this.keep({}),
      makeList: () => this.keep([]),
      setNumber: (record: number, name: number, number: number) => this.setField(record, name, number),
      setValue: (record: number, name: number, value: number) => this.setField(record, name, this.values[value]),
      push: (list: number, value: number) => {
        const target = this.values[list];
        if (Array.isArray(target)) target.push(this.values[value]);
      },

      /** Keeps a value beyond the call under way. */
      remember: (place: number, value: number) => {
        this.remembered.set(place, this.values[value]);
      },
      recall: (place: number) => this.keep(this.remembered.get(place)),
    },
  };

  /** Starts a module, which registers its functions in the record that lies in the slot. */
  run(instance: WebAssembly.Instance): void {
    const exports = instance.exports as unknown as Partial<ModuleExports>;
    if (!(exports.memory && exports.start && exports.call)) throw new Error('not a module for this runtime');
    this.exports = exports as ModuleExports;
    this.record = Reflect.get(globalThis, MODULE_SLOT);
    exports.start();
  }

  /** Lets go of the module's memory. Its functions fail from now on. */
  release(): void {
    this.exports = undefined;
    this.record = undefined;
    this.textIds.clear();
    this.remembered.clear();
    this.forgetValues();
  }

  private call(id: number, args: readonly unknown[]): string | undefined {
    if (!this.exports) throw new Error('the module has been released');
    this.forgetValues();
    this.args = args.map((arg) => (typeof arg === 'string' ? JSON.parse(arg) : arg));
    try {
      this.exports.call(id);
      return this.answer === undefined ? undefined : JSON.stringify(this.answer);
    } finally {
      this.forgetValues();
    }
  }

  private forgetValues(): void {
    this.args = [];
    this.values = [undefined];
    this.answer = undefined;
  }

  private keep(value: unknown): number {
    return value === undefined || value === null ? 0 : this.values.push(value) - 1;
  }

  private identify(value: unknown): number {
    if (typeof value !== 'string' || value === '') return 0;
    const id = this.textIds.get(value) ?? this.texts.push(value) - 1;
    this.textIds.set(value, id);
    return id;
  }

  private setField(record: number, name: number, value: unknown): void {
    const target = this.values[record];
    // Defined, not assigned: a name such as "__proto__" is then only a name.
    if (isObject(target)) Object.defineProperty(target, this.readText(name), { value, enumerable: true });
  }

  /** A text is stored in 16-bit characters, and the four bytes before it say how many bytes these take. */
  private readText(address: number): string {
    if (!this.exports) return '';
    const { buffer } = this.exports.memory;
    const byteCount = new DataView(buffer).getUint32(address - LENGTH_BYTES, true);
    return String.fromCharCode(...new Uint16Array(buffer, address, byteCount / 2));
  }
}
