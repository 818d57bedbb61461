import { Badge } from 'antd';

interface SignalLabelProps {
  text: string;
  /** Puts a dot before the text, which tells whether there is a signal. */
  showSignal?: boolean;
  /** There is a signal. */
  active?: boolean;
}

export const SignalLabel = ({ text, showSignal, active }: SignalLabelProps) =>
  showSignal ? <Badge status={active ? 'success' : 'default'} text={text} /> : <span>{text}</span>;
