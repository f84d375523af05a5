import { confirmBox } from '#replay/chrome/popups';
import { Sheet } from '#replay/chrome/sheets';

/** For a page that has no sheet of its own to open. */
Object.assign(window, { Sheet, confirmBox });
