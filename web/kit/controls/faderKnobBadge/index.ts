export { type BindingMark, type BindingMarks, buildFaderKnobStateMap, setBindingActive } from './bindingMarks';
export { FaderKnobBadge } from './FaderKnobBadge';
