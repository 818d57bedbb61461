export { Divider as KitDivider } from 'antd';
export { ClosableAlert, type ClosableAlertProps } from './ClosableAlert';
export { CustomSwitch, type CustomSwitchProps } from './CustomSwitch';
export { completeMoment } from './completeMoment';
export { DropTarget, type DropTargetProps } from './DropTarget';
export {
  KitDatePicker,
  type KitDatePickerProps,
  KitRangePicker,
  type KitRangePickerProps,
  KitTimePicker,
  KitTimeRangePicker,
} from './datePickers';
export { beginDrag, type DragHandlers, type DragItem, type DropResult } from './dragManager';
export { MixedSelect, type MixedSelectProps } from './MixedSelect';
export { PanelRadio, type PanelRadioItem, type PanelRadioProps } from './PanelRadio';
export { ProgressPanel, type ProgressPanelProps } from './ProgressPanel';
export { SelectWithSuffix, type SelectWithSuffixProps } from './SelectWithSuffix';
export { StateMark, type Tone } from './StateMark';
export { SwipeLayer, type SwipeLayerProps } from './SwipeLayer';
export { classifySwipe, SWIPE_WINDOW_MS, type SwipeDirection } from './swipeGesture';
export { TitlePosition } from './titlePosition';
