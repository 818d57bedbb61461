// What the console gives a plug-in to work with, carried out by its `AssessModuleRuntime`. A value is known by a
// number, and 0 is "nothing". The name of this file is the name of the imports.

/** Offers a function of the plug-in. The console runs it by `call` with this number. */
export declare function register(name: string, id: number): void;
export declare function argument(position: number): number;
export declare function answer(value: number): void;

export declare function field(value: number, name: string): number;
export declare function count(list: number): number;
export declare function item(list: number, position: number): number;
export declare function toNumber(value: number, fallback: number): number;
/** The id of a text. Equal texts have equal ids, also in later calls. */
export declare function toTextId(value: number): number;
export declare function fromTextId(id: number): number;

export declare function makeRecord(): number;
export declare function makeList(): number;
export declare function setNumber(record: number, name: string, value: number): void;
export declare function setValue(record: number, name: string, value: number): void;
export declare function push(list: number, value: number): void;

/** Keeps a value for later calls. */
export declare function remember(place: number, value: number): void;
export declare function recall(place: number): number;
