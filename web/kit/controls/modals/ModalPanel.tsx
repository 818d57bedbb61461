import type { ComponentProps, CSSProperties, ReactNode } from 'react';
import { joinClasses } from '../joinClasses';
import './modals.css';

export interface ModalPanelProps extends Omit<ComponentProps<'section'>, 'title'> {
  header?: ReactNode;
  headerClass?: string;
  headerStyle?: CSSProperties;
  body?: ReactNode;
  bodyClass?: string;
  bodyStyle?: CSSProperties;
  footer?: ReactNode;
  footerClass?: string;
  footerStyle?: CSSProperties;
  buttons?: ReactNode;
  height?: CSSProperties['height'];
  /** These are shown by the dialog around the panel, and must not reach the panel's element. */
  title?: ReactNode;
  extra?: ReactNode;
}

/** The inside of a dialog: a body that scrolls between a header and a footer that stay. */
export function ModalPanel(props: ModalPanelProps) {
  const { header, headerClass, headerStyle, body, bodyClass, bodyStyle, footer, footerClass, footerStyle, ...others } =
    props;
  const { buttons, height, style, className, children, title: _title, extra: _extra, ...sectionProps } = others;
  return (
    <section {...sectionProps} className={joinClasses('modal-panel', className)} style={{ height, ...style }}>
      {header ?? <div className={joinClasses('modal-panel-header', headerClass)} style={headerStyle} />}
      {body ?? (
        <div className={joinClasses('modal-panel-body', bodyClass)} style={bodyStyle}>
          {children}
        </div>
      )}
      {footer ??
        (buttons && (
          <div className={joinClasses('modal-panel-footer', footerClass)} style={footerStyle}>
            {buttons}
          </div>
        ))}
    </section>
  );
}
