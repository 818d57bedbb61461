import { Badge } from 'antd';

interface SignalLabelProps {
  text: string;
  /** Whether a dot before the text tells if there is a signal. */
  showSignal?: boolean;
  /** Whether there is a signal. */
  active?: boolean;
}

export const SignalLabel = ({ text, showSignal, active }: SignalLabelProps) =>
  showSignal ? <Badge status={active ? 'success' : 'default'} text={text} /> : <span>{text}</span>;
