import { addTask } from '../../../organiser/tasks';
import { cardSection } from '../../../shell/kit/card-section';
import { textField } from '../../../shell/kit/form-fields';
import { t } from '../../../shell/kit/language';
import { recordForm } from '../../../shell/kit/record-form';
import { facts } from '../../../shell/kit/row-texts';
import { rowButton } from '../../../shell/kit/rows';
import { toast } from '../../../shell/kit/toast';
import { type TravelArtist, travelArtist } from '../../../store/records/travel';
import { artists } from './lists';
import { closingNote, confirmChange, nameField, totalField, totalText, travelForm, travelRows } from './travel-card';

/** Artists whose concerts the user waits for. Nobody here looks for tickets: the user says when they are on sale. */
export const trvArtistsCard = () =>
  cardSection({ title: 'trvArtistsTitle', sub: 'trvArtistsSub' }, [rows(), form.view()]);

const form = travelForm({
  fields: { name: nameField('trvArtistNamePh', travelArtist.limits.name) },
  button: 'trvAddArtist',
  add: artists.add,
});

const rows = travelRows({
  list: artists,
  empty: 'trvArtistsEmpty',
  row: (artist: TravelArtist) => ({
    name: artist.name,
    title: artist.name,
    details: facts(
      t(artist.followed ? 'trvFollow' : 'trvUnfollow'),
      t(artist.onSale ? 'trvOnSale' : 'trvNotOnSale'),
      artist.seatInfo,
      totalText(artist),
      artist.reviewStatus === 'review_approved' && t('trvArtistApproved'),
      artist.reviewStatus === 'review_rejected' && t('trvArtistRejected'),
    ),
    controls: [
      rowButton(
        t(artist.followed ? 'trvUnfollow' : 'trvFollow'),
        () => void artists.change(artist, { followed: !artist.followed }, 'follow'),
        { of: artist.name },
      ),
      nextStep(artist),
    ],
  }),
  below: () => closingNote('trvNoPurchase'),
});

function nextStep(artist: TravelArtist) {
  const of = artist.name;
  if (!artist.onSale) return rowButton(t('trvMarkOnSale'), () => markOnSale(artist), { look: 'main', of });
  if (artist.reviewStatus !== 'none') return undefined;
  return [
    rowButton(t('trvReviewTotal'), () => reviewSeats(artist), { of }),
    rowButton(
      t('trvReviewReject'),
      () => {
        const taken = artists.change(artist, { reviewStatus: 'review_rejected' }, 'review', 'rejected');
        void confirmChange(artist, taken, 'trvArtistRejected');
      },
      { of },
    ),
  ];
}

function markOnSale(artist: TravelArtist): void {
  void artists.change(artist, { onSale: true }, 'onSale');
  addTask({ title: `${t('trvOnSale')}: ${artist.name}`, date: '', note: `${t('trvReviewTotal')} — ${artist.name}` });
  toast(t('trvAlertTaskCreated'));
}

/** Whoever saves seats and total has approved them. */
function reviewSeats(artist: TravelArtist): void {
  const fields = {
    seatInfo: textField('trvSeatPh', { maxLength: travelArtist.limits.seatInfo }),
    totalPrice: totalField,
  };
  recordForm(
    'trvReviewTotal',
    fields,
    (seats) => {
      const taken = artists.change(artist, { ...seats, reviewStatus: 'review_approved' }, 'review', 'approved');
      void confirmChange(artist, taken, 'trvArtistApproved');
    },
    { about: artist.id },
  );
}
