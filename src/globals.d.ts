/*
 * Gives the properties that modules, the host app and outside scripts put on `window` their types,
 * and holds no code that runs. The imports bring in types alone, so they load no module and set no
 * property: a module still has to be imported for its value and assign it itself, as the idea
 * bundle does on its last line. Taking `typeof` of the published object keeps each entry in step
 * with its module without a second list of members. Several modules export under the name
 * `published`, hence the renaming on import.
 */
import type { published as activityLog } from './agent/activity-log';
import type { queueDoor } from './agent/queue-screen';
import type { published as skills } from './agent/skills';
import type { workLogDoor } from './agent/work-log-room';
import type { aboutEngineer } from './avatar/about-engineer';
import type { avatarCircle } from './avatar/avatar-circle';
import type { AvatarEngine } from './avatar/avatar-engine';
import type { AvatarPlayer } from './avatar/avatar-player';
import type { avatarSettings } from './avatar/avatar-settings';
import type { blueIdentity } from './avatar/circle-touch';
import type { avatarOutfit } from './avatar/outfit-card';
import type { SignEngine } from './avatar/sign-engine';
import type { bridge } from './boot/bridge';
import type { decisionCards } from './chat/cards/decision-strip';
import type { expertCards } from './chat/cards/expert-strip';
import type { ModelComponent } from './chat/model-component';
import type { chatHelpers, chatStatus } from './chat/published';
import type { ideaBundle } from './home/idea-bundle';
import type { marketBook } from './home/modes/price-book';
import type { userModes } from './home/modes/user-modes';
import type { newsDoor } from './home/news-door';
import type { proactive } from './home/suggestions-strip';
import type { published as tour } from './home/tour';
import type { published as goals } from './organiser/goal-clarity';
import type { published as platform } from './platform';
import type { HostApp } from './platform/host-app';
import type { dailyDoor } from './rooms/life/daily-room';
import type { playDoor } from './rooms/life/play/play-room';
import type { travelDoor } from './rooms/life/travel/travel-room';
import type { backButton } from './shell/back-button';
import type { failures } from './shell/failures';
import type { ExpertsModule, IntegrationsModule, SupportModule } from './shell/hosts/modules';
import type { signRoom } from './shell/hosts/sign-room';
import type { strings } from './shell/language';
import type { RoomDoor } from './shell/room-doors';
import type { splash } from './shell/splash';
import type { appUpdate } from './shell/updates/app-update';
import type { wipeGate } from './shell/wipe-gate/wipe-gate';
import type { published as store } from './store';
import type { addressing } from './store/addressing';
import type { education } from './support/learning';
import type { access } from './voice/access-menu';
import type { dialects } from './voice/published-dialects';
import type { speechEngine } from './voice/speech-engine';
import type { voiceEngine } from './voice/voice-engine';

/**
 * The imports make this a module, so a bare `interface Window` would declare a new local type.
 * Inside `declare global` it merges with the browser's own Window instead.
 */
declare global {
  /**
   * The objects that the page's modules publish for the host app, the model component and tools, and those that come
   * from outside. What may be missing at run time is looked up here at the moment of the call.
   */
  interface Window {
    /**
     * A property without a question mark is used with no check, and the compiler can't tell
     * whether its module has run yet. Code that reads one while modules are still loading depends
     * on the import order; code that reads it inside a handler or a later call does not.
     */
    BexaroStore: typeof store;
    BexaroAddressing: typeof addressing;
    BEXARO_APP_VERSION: string;
    BexaroI18n: typeof strings;
    BexaroFail: typeof failures;
    BexaroBack: typeof backButton;
    BexaroSplash: typeof splash;
    BexaroWipeGate: typeof wipeGate;
    BexaroAppUpdate: typeof appUpdate;
    BexaroSignRoom: typeof signRoom;
    /**
     * These five rooms share one door type, so a change to RoomDoor reaches them all, whereas the
     * doors below are typed by their own objects.
     */
    BexaroGuideRoom: RoomDoor;
    BexaroAccessRoom: RoomDoor;
    BexaroSupportRoom: RoomDoor;
    BexaroIntegrationsRoom: RoomDoor;
    BexaroExpertsRoom: RoomDoor;
    BexaroQueue: typeof queueDoor;
    BexaroWorkLog: typeof workLogDoor;
    BexaroActivityLog: typeof activityLog;
    BexaroDaily: typeof dailyDoor;
    BexaroPlay: typeof playDoor;
    BexaroTravel: typeof travelDoor;
    BexaroNews: typeof newsDoor;
    BexaroChatStatus: typeof chatStatus;
    BexaroChatHelpers: typeof chatHelpers;
    BexaroExpertCards: typeof expertCards;
    BexaroDecisionCards: typeof decisionCards;
    BexaroProactive: typeof proactive;
    BexaroTour: typeof tour;
    BexaroIdeaBundle: typeof ideaBundle;
    BexaroBridge: typeof bridge;
    BexaroGoals: typeof goals;
    BexaroModes: typeof userModes;
    BexaroMarket: typeof marketBook;
    /**
     * Two things can be missing here, the object and each of its members, so a call needs a check
     * at both levels, as in `window.BexaroEducation?.go?.('tutor')`.
     */
    BexaroEducation?: Partial<typeof education>;
    BexaroAvatarUI?: typeof avatarCircle;
    /**
     * This is the class itself, to be called with `new`; the property after it holds an object
     * made from such a class.
     */
    BexaroAvatarEngine?: typeof AvatarEngine;
    /** The one engine of the page, made with the circle. */
    BexaroAvatarEngineInstance?: AvatarEngine;
    BexaroAvatarSettings: typeof avatarSettings;
    /**
     * With `unknown` the compiler refuses every use until the reader has checked the shape, which
     * suits data that no type here vouches for.
     */
    BexaroAvatarManifest?: unknown;
    BexaroAboutEngineer: typeof aboutEngineer;
    BexaroAvatarOutfit: typeof avatarOutfit;
    /** For other pages; this one never makes a player. */
    AvatarPlayer: typeof AvatarPlayer;
    BexaroAvatarPlayer: typeof AvatarPlayer;
    BEXARO_FULL_FILES: string[];
    /**
     * The type promises a list for any key, but a key that isn't there gives undefined at run
     * time.
     */
    BEXARO_FULL_FALLBACKS: Record<string, string[]>;
    BexaroBlueIdentity: typeof blueIdentity;
    /** A player from outside, in place of the circle's own. */
    BexaroAvatar?: {
      /**
       * Each method is optional by itself: a player may offer one without the other.
       * `onStateChange` gets no argument, so the call says that the state changed but not what it
       * became.
       */
      attach?(video: HTMLVideoElement, options: { onStateChange: () => void }): void;
      setState?(state: string): void;
    };
    /**
     * The idea bundle reads this anew for each request and treats its absence as a failed request,
     * which the user sees as a reason in the sheet.
     */
    BexaroPlatform?: typeof platform;
    BexaroAccess: typeof access;
    BexaroDialects: typeof dialects;
    BexaroSpeechEngine: typeof speechEngine;
    BexaroVoice: typeof voiceEngine;
    /**
     * For these three, the property is the module that may be missing; the room doors above are
     * separate properties and carry no question mark.
     */
    BexaroSupport?: SupportModule;
    BexaroIntegrations?: IntegrationsModule;
    BexaroExperts?: ExpertsModule;
    BexaroSignEngine?: typeof SignEngine;
    BexaroSkills?: Partial<typeof skills>;
    /** The catalogue of skills, where it came as a script. */
    BexaroSkillsCatalog?: unknown;
    /** Asked for by the page itself, before any module runs. */
    secondCopyMark?: Promise<number | undefined>;
    /** The host app tells why it brought no photo. */
    __onCameraDenied(): void;
    /**
     * The caller finds these functions by name from outside TypeScript, so renaming one here would
     * compile and still break the call.
     */
    __onCameraCreateFailed(): void;
    __onCameraMissing(): void;
    /** The phone's host app. */
    BexaroNative?: HostApp;
    /** The model component. */
    BexaroModel?: ModelComponent;
  }
}
