/*
 * Explains linking in two titled paragraphs and a drawing of two devices with an arrow in each
 * direction between them.
 */
import { useFormatMessage } from '../../foundation/ui/PageLanguage';

export function LinkInstruction() {
  const formatMessage = useFormatMessage();
  // Completes the message id from its last part. The cast to one known id satisfies the type for
  // all of them, so a misspelt part is not caught by the compiler.
  const text = (part: string) =>
    formatMessage({ id: `link-setting-instruction-${part}` as 'link-setting-instruction-tooltip' });
  return (
    <div className="link-instruction">
      <h3>{text('feature-title')}</h3>
      <p>{text('feature-content')}</p>
      <h3>{text('application-title')}</h3>
      <p>{text('application-content')}</p>
      <svg viewBox="0 0 320 96" role="img" aria-label={text('diagram-alt')}>
        <rect x="1" y="16" width="96" height="64" rx="6" />
        <rect x="223" y="16" width="96" height="64" rx="6" />
        <path d="M104 38H216m-7-5 7 5-7 5M216 58H104m7-5-7 5 7 5" />
        <text x="49" y="52">
          {text('diagram-device-1')}
        </text>
        <text x="271" y="52">
          {text('diagram-device-2')}
        </text>
        <text x="160" y="24">
          {text('diagram-input-sharing')}
        </text>
      </svg>
    </div>
  );
}
