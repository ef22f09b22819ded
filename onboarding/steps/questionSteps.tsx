import { Text, View } from 'react-native';

import type { AppLocale } from '@/i18n/appLocale';
import { OPTION_VALUES, QUESTION_STEPS, type QuestionStep } from '@/session/onboarding/onboardingModel';

import { Companion } from '../art/Companion';
import { choiceCopy, type OnboardingCopy } from '../onboardingCopy';
import { onboardingStyles as styles } from '../onboardingStyles';
import { MarketHero } from './MarketHero';
import { OptionCard } from './OptionCard';
import { QuestionIntro } from './QuestionIntro';

interface QuestionStepProps {
  locale: AppLocale;
  copy: OnboardingCopy;
  /** In the order in which they were picked. */
  selected: readonly string[];
  busy: boolean;
  reducedMotion: boolean;
  onSelect: (value: string) => void;
}

/** A question's title, its options, and the line that answers the first one picked. */
function questionTexts(question: QuestionStep, locale: AppLocale, copy: OnboardingCopy, selected: readonly string[]) {
  const step = QUESTION_STEPS.indexOf(question);
  const choices = choiceCopy(locale, question);
  const options = OPTION_VALUES[question].flatMap((value, index) => {
    const choice = choices[index];
    return choice ? { value, choice } : [];
  });
  const picked = options.find(({ value }) => value === selected[0]);
  return { title: copy.titles[step] ?? '', options, feedback: picked?.choice.feedback || (copy.intros[step] ?? '') };
}

function SingleChoiceStep({
  question,
  plain = false,
  locale,
  copy,
  selected,
  busy,
  reducedMotion,
  onSelect,
}: QuestionStepProps & {
  question: QuestionStep;
  /** Two columns of cards, with neither icons nor scenes. */
  plain?: boolean;
}) {
  const { title, options, feedback } = questionTexts(question, locale, copy, selected);
  const [answer] = selected;
  return (
    <>
      <QuestionIntro
        title={title}
        feedback={feedback}
        answered={selected.length > 0}
        answerKey={answer}
        reducedMotion={reducedMotion}
        companion={<Companion scene={plain ? undefined : answer} reducedMotion={reducedMotion} />}
      />
      <View role="radiogroup" aria-label={title} style={plain ? styles.grid : styles.options}>
        {options.map(({ value, choice }) => (
          <View key={value} style={plain && styles.gridCell}>
            <OptionCard
              choice={choice}
              checked={selected.includes(value)}
              busy={busy}
              hideIcon={plain}
              onPress={() => onSelect(value)}
            />
          </View>
        ))}
      </View>
    </>
  );
}

export const ExperienceStep = (props: QuestionStepProps) => <SingleChoiceStep question="experience" {...props} />;

export const StyleStep = (props: QuestionStepProps) => <SingleChoiceStep question="style_goal" {...props} />;

export const SourceStep = (props: QuestionStepProps) => (
  <SingleChoiceStep question="acquisition_channel" plain {...props} />
);

export function MarketStep({
  locale,
  copy,
  selected,
  busy,
  reducedMotion,
  onSelect,
  otherMarket,
  onOtherChange,
}: QuestionStepProps & { otherMarket: string; onOtherChange: (text: string) => void }) {
  const { title, options, feedback } = questionTexts('asset_focus', locale, copy, selected);
  const answered = selected.length > 0;
  const tokens = selected
    .flatMap((picked) => options.filter(({ value }) => value === picked))
    .map(({ value, choice }) => ({
      value,
      title: value === 'etf_macro' ? 'ETF' : choice.title,
      icon: choice.icon,
      color: choice.color,
      wash: choice.wash,
      border: choice.border,
    }));
  return (
    <>
      <QuestionIntro
        title={title}
        feedback={selected.length > 1 ? copy.multiFeedback : feedback}
        answered={answered}
        answerKey={[...selected].sort().join('|')}
        reducedMotion={reducedMotion}
        animateCompanion={false}
        companion={<MarketHero recessed={answered} reducedMotion={reducedMotion} tokens={tokens} />}
      />
      <Text style={styles.multiHint}>{copy.multi}</Text>
      <View style={styles.options}>
        {options.map(({ value, choice }) => (
          <OptionCard
            key={value}
            multi
            choice={choice}
            checked={selected.includes(value)}
            busy={busy}
            showOtherField={value === 'other' && selected.includes(value)}
            otherLabel={copy.other}
            otherPlaceholder={copy.otherPlaceholder}
            otherValue={otherMarket}
            onPress={() => onSelect(value)}
            onOtherChange={onOtherChange}
          />
        ))}
      </View>
    </>
  );
}
