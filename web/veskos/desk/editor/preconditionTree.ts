/*
 * Holds the fixed tree of console places from which the operator picks where the function of a
 * knob or fader applies. Each node pairs a number from the enum with the message that names it.
 * The input and output branches share one list of tabs, whose numbers are counted up from a first
 * value, while the other nodes are written out.
 */
import { UiContextArea as Place } from '../../foundation/enums/desk';
import type { MessageId } from '../../foundation/messages/lookup';

/** A place of the console in which a knob or fader can have a function of its own. */
export interface Precondition {
  value: Place;
  /** A message id. */
  title: MessageId;
  /**
   * Missing on a leaf, which can also stand at the top level, as the PTZ entry does.
   */
  children?: readonly Precondition[];
}

/**
 * The order carries meaning, because the position of a title is added to the first value: "EDID"
 * gets first + 1 and the last title first + 4. Moving or inserting a title pairs those after it
 * with other numbers.
 */
const INTERFACE_TABS = [
  'device-attribute-base',
  'EDID',
  'device-attribute-effect',
  'device-attribute-cutout',
  'tab-attribute-advanced',
] as const satisfies readonly MessageId[];

/**
 * Needs the enum to number the five tabs without gaps, in the order above, from the value passed
 * in. The sum is a plain number, so the compiler does not check that.
 */
const listInterfaceTabs = (first: Place) => INTERFACE_TABS.map((title, place) => ({ value: first + place, title }));

/** All such places, as the operator chooses among them. */
export const PRECONDITION_TREE: readonly Precondition[] = [
  {
    value: Place.device,
    title: 'common-nav-device',
    children: [
      { value: Place.deviceAttr, title: 'precondition-attr' },
      {
        value: Place.inputInterface,
        title: 'precondition-input-interface',
        children: listInterfaceTabs(Place.inputAttrBase),
      },
      {
        value: Place.outputInterface,
        title: 'precondition-output-interface',
        children: listInterfaceTabs(Place.outputAttrBase),
      },
    ],
  },
  {
    value: Place.screen,
    title: 'common-nav-adjustBoard',
    children: [
      {
        value: Place.selectedScreen,
        title: 'device-info-backup-screen',
        children: [
          { value: Place.screenAttrBase, title: 'device-attribute-base' },
          { value: Place.screenAttrEffect, title: 'tab-attribute-image-quality' },
          { value: Place.screenAttrOutput, title: 'device-attribute-output' },
          { value: Place.screenAttrAdvanced, title: 'tab-attribute-advanced' },
        ],
      },
    ],
  },
  {
    value: Place.edit,
    title: 'common-action-virtual-create',
    children: [
      {
        value: Place.layer,
        title: 'virtual-area-layer',
        children: [
          { value: Place.layerAttrBase, title: 'device-attribute-base' },
          { value: Place.layerAttrEffect, title: 'device-attribute-effect' },
          { value: Place.layerAttrAdvanced, title: 'tab-attribute-advanced' },
          { value: Place.layerAttrCutout, title: 'device-attribute-cutout' },
        ],
      },
    ],
  },
  {
    value: Place.mvr,
    title: 'common-nav-mvr',
    children: [{ value: Place.selectedWindow, title: 'precondition-window' }],
  },
  { value: Place.ptz, title: 'console-tab-PTZ' },
];
