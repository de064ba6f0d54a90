/** The track of a journey: where someone set out, was on the way, and arrived. */
import type { ListPage } from '@/list/list-page';
import { pageCommand } from '@/list/page-command';
import { readService, refuseAnswer } from '@/own-pages/service';
import { addressValue, applicationRoot } from '@/shell/addresses';

interface Look {
  /** The picture that marks the point; points on the way have a dot. */
  signPic?: string;
  timeColor: string;
  fontSize: string;
  /** How long the line to the next point is at least. */
  strHeight?: string;
}

/** Where someone was, and when. */
interface Position {
  /** Day and time of day, with a "T" between them. */
  time: string | null;
  /** 0 for the start, 1 for the end, 2 for what was reported on the way. */
  LocationType: number;
  AddressName: string | null;
  explain?: string | null;
  /** Pictures that were taken there. */
  ImageUrl: string[];
}

export interface TrackPoint extends Position, Look {
  dayTime: string;
  Time: string;
}

interface SentPosition extends Omit<Position, 'LocationType' | 'ImageUrl'> {
  /** A server may write it as a text. */
  LocationType: number | string;
  ImageUrl?: string[] | null;
}

interface TrackAnswer {
  Code?: number | string;
  Message?: string | null;
  Data?: SentPosition[] | null;
}

export const START = 0;
export const END = 1;
export const startMark = '../assets/img/trak-start.png';
export const endMark = '../assets/img/trak-end.png';

const onTheWay: Look = { timeColor: '#7E7E87', fontSize: '12px', strHeight: '73px' };
const looks: Record<number, Look> = {
  [START]: { signPic: startMark, timeColor: '#282837', fontSize: '14px', strHeight: '24px' },
  [END]: { signPic: endMark, timeColor: '#282837', fontSize: '14px' },
};

/** Paths begin with the folder of the older server pages, or with that of the whole application. */
const pictureAddress = (path: string) => applicationRoot() + path.replace(/^\/(?:(?!sysa\/)[^/]+\/)?/i, '');

/** Asks for the points, in their order. Whatever goes wrong, the user has been told of it when this rejects. */
export async function fetchTrack(page: ListPage, line: unknown): Promise<TrackPoint[]> {
  const { url, envelope } = pageCommand(page, `ListOfLine.ashx?lineID=${addressValue(line)}`);
  const options = { loadingAnim: 0, unguarded: true } as const;
  const answer = await readService<TrackAnswer>(url, envelope, options);
  const { Code, Message, Data } = answer;
  const isGood = Number(Code) === 200;
  if (!isGood && Message) {
    ui.error(Message);
    throw answer;
  }
  if (!isGood && !Data) return refuseAnswer(answer);
  return (Data ?? []).map((point) => {
    const [dayTime = '', Time = ''] = (point.time ?? '').split('T');
    const LocationType = parseInt(String(point.LocationType), 10);
    const ImageUrl = (point.ImageUrl ?? []).filter(Boolean).map(pictureAddress);
    return { ...point, ...(looks[LocationType] ?? onTheWay), LocationType, dayTime, Time, ImageUrl };
  });
}
