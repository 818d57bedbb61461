import type { ComponentType } from 'react';
import type { KitIconName } from '../controls/iconFont';
import type { Setting } from './setting';

/** The dotted path of a field in a record, such as "size.width". The empty path means the value itself. */
export type Path<Value> = Value extends object ? PathBelow<Value> : '';

type PathBelow<Value> = {
  [Name in keyof Value & string]:
    | Name
    | (NonNullable<Value[Name]> extends readonly unknown[]
        ? never
        : NonNullable<Value[Name]> extends object
          ? `${Name}.${PathBelow<NonNullable<Value[Name]>>}`
          : never);
}[keyof Value & string];

/** An element of a device's feature description, as far as fields read it. */
export interface FeatureElement {
  child(path: string): FeatureElement | undefined;
  number(path: string): number | undefined;
  numbers(path: string): number[];
}

export interface Range {
  min: number;
  max: number;
  step: number;
}

/** A choice of a select or of a row of buttons. */
export interface Option<Id extends string = string> {
  value: number | string;
  labelId: Id;
  icon?: KitIconName;
  /** The picture of the choice, drawn in place of its label. */
  picture?: ComponentType;
  /** Why the choice cannot be made now. */
  obstacle?: Id;
}

/** How a stored number is shown. */
export interface Unit<Thing> {
  toShown(stored: number, thing: Thing): number;
  toStored(shown: number, thing: Thing): number;
  suffix?: string;
  /** The step, in shown numbers. */
  step?: number;
}

/** The rule by which a desk's knob also changes other fields when it moves this one. */
export interface RelatedRule {
  callback: string;
  data: unknown;
}

/** One row of a section. Beyond the first three properties, it only says what the description does not. */
export interface Field<Thing, Value, Id extends string = string> {
  kind: 'slider' | 'number' | 'select' | 'buttons' | 'switch' | 'colour';
  path: Path<Value>;
  labelId: Id;
  /** The path, below the section's element, of the element with `Support`, `Min`, `Max`, `Step`, `Enum` and `Value`. */
  feature?: string;
  /** Narrows what the description allows, in stored numbers. */
  range?(value: Value, thing: Thing): Partial<Range>;
  options?(thing: Thing): readonly Option<Id>[];
  /** What is not given of it leaves the number as it is. */
  unit?: Partial<Unit<Thing>>;
  /** Gives what is shown in place of the stored value, such as the one colour that all soft borders have. */
  standIn?(value: Value, thing: Thing): unknown;
  /** Adds what follows from the new value, such as the ratios of a mask. */
  complete?(value: Value, thing: Thing): Value;
  /** Resets the field where that takes more than the description's value. */
  reset?(value: Value, thing: Thing): Value;
  isOffered?(value: Value, thing: Thing): boolean;
  /** Whether the value stands for parts of the thing that differ. */
  isMixed?(value: Value, thing: Thing): boolean;
  findObstacle?(value: Value, thing: Thing): Id | undefined;
  /** Whether the number of the first thing is shown when they differ, in place of the smallest. */
  showsFirst?: boolean;
  /** Whether a number that is empty, fractional or out of range is marked, and neither corrected nor sent. */
  isExact?: boolean;
  /** Whether a colour is for solid backgrounds, and offers the ones that were last chosen for these. */
  isOfBackground?: boolean;
  knob?: {
    unique: string;
    related?(thing: Thing): RelatedRule;
    /** Whether a fader moves differing values by the same amount, in place of making them equal. */
    isRelative?: boolean;
    /** Whether the controls of a desk move this thing. It is not shown among the others when they do not. */
    moves?(value: Value, thing: Thing): boolean;
  };
}

/** A section: a table of fields over one setting. */
export interface Section<Thing, Value, Id extends string = string> {
  titleId: Id;
  setting: Setting<Thing, Value>;
  /** The element of the description with the features of the fields. Nothing when the thing is not described. */
  feature?(thing: Thing): FeatureElement | undefined;
  /** The field that switches the whole section, shown in its header. */
  switchPath?: Path<Value>;
  /** Adds what follows from switching the section on or off. */
  completeSwitch?(value: Value, thing: Thing): Value;
  isSwitchMixed?(value: Value, thing: Thing): boolean;
  /** Why the switch alone cannot be changed. */
  findSwitchObstacle?(value: Value, thing: Thing): Id | undefined;
  helpId?: Id;
  /** Called for each movement of a knob or fader, with the field's key and the new value of each thing, by its name. */
  onTurn?(unique: string, shown: Readonly<Record<string, unknown>>): void;
  fields: readonly Field<Thing, Value, Id>[];
}

/** A numeric field as the knobs and faders of a desk know it. */
export interface BindFieldAttr {
  /** The names of the things that the field belongs to. */
  id: readonly string[];
  unique: string;
  min: number;
  max: number;
  step: number;
  value: number;
  /** The value of each thing, where there are several. */
  children?: readonly { id: string; value: number }[];
  childrenValChangedType?: 'relative';
  relatedBiz?: RelatedRule;
}

/** What a row shows, over all things together. */
export interface FieldState extends Omit<BindFieldAttr, 'value' | 'children'> {
  kind: Field<unknown, unknown>['kind'];
  labelId: string;
  value: unknown;
  children?: readonly { id: string; value: unknown }[];
  /** Whether the things have different values. */
  mixed: boolean;
  options?: readonly Option[];
  /** The default in the description, to which a reset returns. */
  default?: unknown;
  /** The message that says why the field cannot be changed now. */
  obstacle?: string;
  suffix?: string;
  isExact?: boolean;
  isOfBackground?: boolean;
  /** Whether a knob may be bound to the field. An obstacle of a single thing, such as a lock, leaves it bound. */
  isBindable: boolean;
}
