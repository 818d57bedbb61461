import { isObject } from '../../../../common/isRecord';

type ModuleFunction = (...args: unknown[]) => unknown;

/** Where a starting module finds the record into which it puts its functions. */
export interface ModuleRecord {
  methods: Map<string, ModuleFunction>;
}

/** The page-global name of the record. There is one slot for all devices, taken only while a module starts. */
export const MODULE_SLOT = '_instance';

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

  readonly importObject = {
    env: {
      abort: (): never => {
        throw new Error('the module gave up');
      },
    },
    assess: {
      register: (name: number, length: number, id: number) => {
        this.record?.methods.set(this.readText(name, length), (...args) => this.call(id, args));
      },
      argument: (position: number) => this.keep(this.args[position]),
      field: (value: number, name: number, length: number) => {
        const owner = this.values[value];
        const key = this.readText(name, length);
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
      /** Gives a text as a number that only equal texts share. */
      toTextId: (value: number) => this.identify(this.values[value]),
      makeRecord: () => this.keep({}),
      makeList: () => this.keep([]),
      setNumber: (record: number, name: number, length: number, number: number) => {
        this.setField(record, this.readText(name, length), number);
      },
      setValue: (record: number, name: number, length: number, value: number) => {
        this.setField(record, this.readText(name, length), this.values[value]);
      },
      push: (list: number, value: number) => {
        const target = this.values[list];
        if (Array.isArray(target)) target.push(this.values[value]);
      },
      answer: (value: number) => {
        this.answer = this.values[value];
      },
    },
  };

  private readonly textIds = new Map<string, number>();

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
    const id = this.textIds.get(value) ?? this.textIds.size + 1;
    this.textIds.set(value, id);
    return id;
  }

  private setField(record: number, name: string, value: unknown): void {
    const target = this.values[record];
    // Defined, not assigned: a name such as "__proto__" is then only a name.
    if (isObject(target)) Object.defineProperty(target, name, { value, enumerable: true, configurable: true });
  }

  private readText(address: number, length: number): string {
    if (!this.exports) return '';
    return String.fromCharCode(...new Uint16Array(this.exports.memory.buffer, address, length));
  }
}
