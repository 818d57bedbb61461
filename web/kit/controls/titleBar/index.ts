export { TitleBar, type WindowActions } from './TitleBar';
export { useFillsDisplay } from './useFillsDisplay';
