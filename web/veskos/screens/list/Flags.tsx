import type { ScreenFlag } from './screenFlags';

export function Flags({ flags }: { flags: readonly ScreenFlag[] }) {
  return (
    <span className="flags">
      {flags.map(({ kind, Icon, text }) => (
        <span key={kind} role="img" data-flag={kind} aria-label={text} title={text}>
          <Icon size={14} aria-hidden />
        </span>
      ))}
    </span>
  );
}
