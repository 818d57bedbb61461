export { InputByte, type InputByteProps, PanelInputByte, type PanelInputByteProps } from './InputByte';
export { InputPassword, type InputPasswordProps, KitInput, type KitInputProps } from './KitInput';
export { type InputByteHandle, InputByteType } from './LimitedTextField';
export { SearchInput, type SearchInputProps } from './SearchInput';
export { type LengthCalcMode, measureTextBytes, sliceTextBytes } from './textBytes';
