export { IconFont, type IconFontOptions } from './IconFont';
export { type IconProps, KitIcon } from './KitIcon';
export { isKitIconName, KIT_ICONS, type KitIconName } from './kitIcons';
export { loadScript } from './loadScript';
