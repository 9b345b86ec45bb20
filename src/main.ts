// First, so that the splash leaves whatever becomes of the rest.
import './shell/splash';
import './store';
import './shell/language';
import './shell/failures';
import './shell/back-button';
import './shell/account-room';
import './shell/privacy-room';
import './shell/settings-screen';
import './shell/sign-in/sign-in-screen';
import './shell/voice-room';
import './shell/hosts/hosted-views';
import './shell/hosts/apps-room';
import './shell/hosts/model-room';
import './shell/hosts/sign-room';
import './shell/room-doors';
import './avatar/avatar-circle';
import './organiser/chats-screen';
import './rooms/life/daily-room';
import './chat/published';
import './chat/commands';
import './chat/buttons/room';
import './boot/bridge';
import './platform';
import { boot } from './boot/boot';

// Imported modules are evaluated before this line, so whatever the screens and rooms register on
// loading is in place when boot starts. Nothing here waits for its result.
void boot();
