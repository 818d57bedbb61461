export { KitButton, type KitButtonProps } from './KitButton';
export { KitCollapse, type KitCollapsePanelProps, type KitCollapseProps } from './KitCollapse';
