import { getSystemLanguage } from '../core/menu';
import type { Shell } from './shell';

// Manuals quote this box, so it is the same in every language. Its wording is fixed.
const NO_PAGE_PORT = ['启动失败', '本地静态资源服务启动失败，请关闭占用端口的程序后重试。'] as const;

/** The boxes that tell the operator why the console ends by itself, each with its title and text. */
const BOXES = {
  pageMissing: {
    en: ['The console cannot start', 'Its page is missing. Please install the console again.'],
    'zh-CN': ['控制软件无法启动', '缺少页面文件，请重新安装控制软件'],
    'zh-TW': ['控制軟體無法啟動', '缺少頁面檔案，請重新安裝控制軟體'],
  },
  keepsCrashing: {
    en: [
      'The console keeps crashing',
      'It crashed several times within a minute and was not restarted again. See its log for details.',
    ],
    'zh-CN': ['控制软件反复崩溃', '控制软件在一分钟内多次崩溃，未再自动重启。详情请查看日志。'],
    'zh-TW': ['控制軟體反覆當機', '控制軟體在一分鐘內多次當機，未再自動重新啟動。詳情請查看日誌。'],
  },
  noPagePort: { en: NO_PAGE_PORT, 'zh-CN': NO_PAGE_PORT, 'zh-TW': NO_PAGE_PORT },
} as const;

/** Gives the title and the text of a box in the language of the system, as in all that the shell shows itself. */
export const readFatalBox = ({ platform }: Shell, box: keyof typeof BOXES) =>
  BOXES[box][getSystemLanguage(platform.getLocale())];
